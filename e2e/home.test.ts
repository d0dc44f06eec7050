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

browserTest("a tap counts as soon as the page shows through the splash", async () => {
  const { open } = await startApp(signedIn);
  const page = await open();
  const settings = page.getByRole("navigation").getByRole("button", { name: "Settings", exact: true });
  await settings.waitFor();
  await page.waitForFunction(() => {
    const splash = document.getElementById("splash");
    const [fade] = splash?.getAnimations() ?? [];
    fade?.pause();
    return fade || !splash;
  });
  const { x, y } = (await settings.boundingBox()) ?? { x: 0, y: 0 };
  await page.touchscreen.tap(x + 10, y + 10); // wherever it lands
  await page.getByRole("heading", { name: "Settings", exact: true }).waitFor();
});
