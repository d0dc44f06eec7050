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
