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

browserTest("every tap counts, while the splash fades and while the colours change", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/", { colorScheme: "light" });
  /** At once, whatever lies over it. */
  const tap = async (name: string) => {
    const box = await page.getByRole("navigation").getByRole("button", { name }).boundingBox();
    if (box) await page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2);
  };
  await page.getByRole("navigation").waitFor();
  await page.waitForFunction(() => {
    const splash = document.getElementById("splash");
    const [fade] = splash?.getAnimations() ?? [];
    fade?.pause();
    return fade || !splash;
  });
  await tap("Settings");
  await page.getByRole("heading", { name: "Settings" }).waitFor();

  const colorOfBars = () => document.querySelector<HTMLMetaElement>("meta[name=theme-color]")?.content;
  const before = await page.evaluate(colorOfBars);
  await page.emulateMedia({ colorScheme: "dark" });
  await expect.poll(() => page.evaluate(colorOfBars), { interval: 10 }).not.toBe(before);
  await tap("Home");
  await page.getByRole("button", { name: "Tap to connect" }).waitFor();
});
