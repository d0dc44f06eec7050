/*
 * Closes three connections in a row with Enter and expects the focus to land on another row after
 * each, without any key in between.
 */
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("a remote control closes one connection after the other, and keeps its place in the list", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  device.scenarios.speed = 10;
  await addProfile();
  const page = await open("/", { viewport: { width: 1280, height: 720 }, hasTouch: false });
  await page.getByRole("button", { name: "Tap to connect" }).click();
  await page.getByRole("button", { name: "Connections", exact: true }).click();
  const rows = page.getByRole("listitem");
  await rows.nth(4).waitFor();
  await rows.nth(2).getByRole("button", { name: "Close connection" }).focus();
  for (let closed = 0; closed < 3; closed++) {
    // The handle stays bound to this row. A locator would look again and find whichever row has
    // the focus by then.
    const row = await page.locator("li:focus-within").elementHandle();
    await page.keyboard.press("Enter");
    await row?.waitForElementState("hidden");
    await page.locator("li:focus-within").waitFor();
  }
});
