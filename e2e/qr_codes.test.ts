/*
 * Brings profiles in through QR codes that the test draws itself, first from a camera and then
 * from picked image files. The browser's camera is replaced by the stream of a canvas, and the
 * file dialog by what device.user.picks lays ready, so each must be set before the button that
 * uses it is pressed.
 */
import encodeQR from "qr";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

const codeOf = (name: string) => encodeQR(`vless://id@a.example:443#${name}`, "data-url", { scale: 4 });

browserTest("profiles come from a code before the camera, and from a picture with several", async () => {
  const { device, open } = await startApp(signedIn);
  const page = await open();
  await page.evaluate(async (code) => {
    const image = Object.assign(new Image(), { src: code });
    await image.decode();
    const canvas = document.createElement("canvas");
    setInterval(() => canvas.getContext("2d")?.drawImage(image, 20, 10), 50); // a still picture sends no frames
    // The stream is kept on the window so that the test can ask for its state later.
    const camera = Object.assign(window, { camera: canvas.captureStream() }).camera;
    navigator.mediaDevices.getUserMedia = async () => camera;
  }, codeOf("Seen"));
  const saved = page.getByText("Profile saved");

  await page.getByRole("button", { name: "Add profile", exact: true }).click();
  await page.getByRole("button", { name: "QR code", exact: true }).click();
  await saved.waitFor();
  await page.getByRole("button", { name: "“Seen”" }).waitFor();
  // A stream is inactive when all its tracks have ended, so the camera must have been stopped
  // after the code was read.
  expect(await page.evaluate("camera.active")).toBe(false);

  // Nine zero bytes are no picture, whatever the name says. The File button stays at hand after
  // the message and is pressed again below.
  device.user.picks([{ name: "Broken.png", content: new Uint8Array(9) }]);
  await page.getByRole("button", { name: "Add profile", exact: true }).click();
  await page.getByRole("button", { name: "File", exact: true }).click();
  await page.getByText("Couldn’t read the image").waitFor();

  const paper = await open("/device");
  // The screenshot of this page is one picture with two codes.
  await paper.setContent(`<img src="${codeOf("First")}"> <img src="${codeOf("Second")}">`);
  device.user.picks([{ name: "Screenshot.PNG", content: await paper.screenshot() }]);
  await page.getByRole("button", { name: "File", exact: true }).click();
  // Both are ticked at first. This click takes First out, so one is left to add: Second.
  await page.getByRole("checkbox", { name: "First" }).click();
  await page.getByRole("button", { name: "Add 1 profile" }).click();
  await page.getByRole("button", { name: "“Second”" }).waitFor();
});
