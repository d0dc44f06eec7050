/*
 * Covers the home page's connect button: tapping it on and off, its picture in each state, the
 * hold that the kill switch demands, and a tap during the splash's fade. The device's scenarios
 * speed the connection up, or make a stop hang or a start fail, so that a state lasts long enough
 * to be looked at.
 */
import type { Page } from "playwright-core";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("one tap connects, another one disconnects", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  device.scenarios.speed = 10;
  await addProfile();
  const page = await open();
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await tap("Tap to connect");
  await tap("Connected");
  await page.getByRole("button", { name: "Tap to connect" }).waitFor();
});

/** What is drawn on the connect button's disc; none while nothing is. */
const faceOf = (page: Page) =>
  page
    .locator("[data-first-focus] ~ canvas")
    .last()
    .evaluate((canvas: HTMLCanvasElement) => {
      const pixels = canvas.getContext("2d")?.getImageData(0, 0, canvas.width, canvas.height).data;
      // A canvas on which nothing is drawn has zeros throughout, and some(Boolean) then finds
      // nothing.
      return pixels?.some(Boolean) ? canvas.toDataURL() : undefined;
    });

browserTest("without motion, the connect button has a picture of its own for each state", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  device.scenarios.speed = 10;
  await addProfile();
  const page = await open("/", { reducedMotion: "reduce" });
  const button = page.locator("[data-first-focus]");
  // Starting with undefined makes an empty canvas count as seen, so the poll goes on until
  // something is drawn.
  const seen: (string | undefined)[] = [undefined];
  const expectNewFace = async (statusLine: string) => {
    // The label is awaited first, so that the picture recorded next belongs to the state named.
    await expect.poll(() => button.getAttribute("aria-label")).toBe(statusLine);
    await expect.poll(async () => seen.includes(await faceOf(page))).toBe(false);
    seen.push(await faceOf(page));
  };
  await expectNewFace("Tap to connect");
  await button.tap();
  await expectNewFace("Connected");
  // A hanging stop keeps the button in "Disconnecting…", a state that would otherwise pass too
  // quickly.
  device.scenarios.turn("stop-hangs");
  await button.tap();
  await expectNewFace("Disconnecting…");
  await page.waitForTimeout(300);
  // The same picture after 300 ms shows that nothing moves, even in a state that is still under
  // way.
  expect(await faceOf(page)).toBe(seen.at(-1));
  device.scenarios.turn("stop-hangs", false);
  await page.getByRole("button", { name: "Tap to connect" }).waitFor();
  device.scenarios.turn("start-startFailed");
  await button.tap();
  await expectNewFace("Couldn't connect");
});

browserTest("the keys for a context menu are no way around the kill switch's hold", async () => {
  const { device, addProfile, open } = await startApp({ ...signedIn, "kill-switch": true });
  device.scenarios.speed = 10;
  await addProfile();
  const page = await open();
  await page.getByRole("button", { name: "Tap to connect" }).tap();
  const button = page.getByRole("button", { name: "Connected", exact: true });
  // Were one of these keys to stop the connection, the button would lose the name "Connected" and
  // the check for the hint would fail.
  for (const key of ["ContextMenu", "Shift+F10", "Enter"]) await button.press(key);
  await page.getByText("Hold the button to stop").waitFor();
  // The delay is the time between key down and key up, so Enter is held for two seconds, which
  // does stop it.
  await button.press("Enter", { delay: 2000 });
  await page.getByRole("button", { name: "Tap to connect" }).waitFor();
});

browserTest("a tap counts as soon as the page shows through the splash", async () => {
  const { open } = await startApp(signedIn);
  const page = await open();
  const settings = page.getByRole("navigation").getByRole("button", { name: "Settings", exact: true });
  await settings.waitFor();
  await page.waitForFunction(() => {
    const splash = document.getElementById("splash");
    const [fade] = splash?.getAnimations() ?? [];
    // Pausing keeps the splash half faded over the page for the tap. The wait also ends if the
    // splash has already gone, but not while it is there without an animation.
    fade?.pause();
    return fade || !splash;
  });
  const { x, y } = (await settings.boundingBox()) ?? { x: 0, y: 0 };
  // A tap at coordinates skips the locator's own check that nothing covers the button, a check
  // that would wait for the splash to go.
  await page.touchscreen.tap(x + 10, y + 10); // wherever it lands
  await page.getByRole("heading", { name: "Settings", exact: true }).waitFor();
});
