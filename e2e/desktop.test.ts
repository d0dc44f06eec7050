/*
 * Plays the desktop's window and tray against the app. Two pages are open on one device: the app
 * itself, and a control page whose forms send window and tray events. The outcome is read from the
 * page, from the device's window state and from the stored preferences.
 */
import type { Page } from "playwright-core";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

const desktop = { viewport: { width: 868, height: 668 }, hasTouch: false };

/** Sends one of the control page's forms, and waits until the device has taken it. */
async function send(control: Page, action: string) {
  // The wait for the load starts before the click, since a quick answer could otherwise come
  // before anyone listens.
  await Promise.all([control.waitForEvent("load"), control.locator(`button[value=${action}]`).click()]);
}

async function pickInTray(control: Page, key: string) {
  await control.locator("[name=key]").fill(key);
  await send(control, "trayItem");
}

browserTest("closing the window asks once, and no more when the answer is remembered", async () => {
  const { device, open } = await startApp(signedIn);
  const page = await open("/home", desktop);
  const control = await open("/device", desktop);
  await page.getByRole("navigation").waitFor();
  const dialogs = page.locator("[role=dialog]"); // the covered ones, too

  await send(control, "window"); // "close" is the first of the events
  // A second close while the question is still open must not stack another dialog, hence the count
  // of one below.
  await send(control, "window");
  await page.getByRole("checkbox", { name: "Remember this choice" }).click();
  expect(await dialogs.count()).toBe(1);
  await page.getByRole("button", { name: "Hide", exact: true }).click();
  await expect.poll(() => device.window.state.isVisible).toBe(false);
  await expect.poll(async () => (await device.connect().preferences.load("plain")).action_at_close).toBe("hide");

  await send(control, "trayIcon");
  await expect.poll(() => device.window.state.isVisible).toBe(true);
  // With the answer stored as "hide", the same event hides the window at once and no dialog is
  // left.
  await send(control, "window");
  await expect.poll(() => device.window.state.isVisible).toBe(false);
  await expect.poll(() => dialogs.count()).toBe(0);
});

browserTest("the tray connects, leaves the stop to a hold, and quits even when the stop hangs", async () => {
  const { device, addProfile, open } = await startApp({ ...signedIn, "kill-switch": true });
  device.scenarios.speed = 20;
  await addProfile();
  const page = await open("/home", desktop);
  const control = await open("/device", desktop);
  await page.getByRole("navigation").waitFor();
  const connected = page.getByText("Connected", { exact: true }).first();

  await pickInTray(control, "connection");
  await connected.waitFor();
  // The same tray item that connected would now stop. Under the kill switch it just shows the
  // hint, and the connection stays.
  await pickInTray(control, "connection");
  await page.getByText("The kill switch is on. Hold the button to stop").waitFor();
  expect(await connected.isVisible()).toBe(true);

  device.scenarios.speed = 1;
  // From here a stop doesn't finish, so quitting must destroy the tray and the window without
  // waiting for it.
  device.scenarios.turn("stop-hangs");
  await pickInTray(control, "quit");
  await expect.poll(() => device.window.state).toMatchObject({ isTrayDestroyed: true, isDestroyed: true });
});
