/*
 * Tests how the app starts and recovers: on a fresh device, with an unreadable database, after its
 * host has gone, and when another site tries to reach it. Files and preferences are reached
 * through the device, and killHost ends the host and gives back the function that starts it again.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Route } from "playwright-core";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("the app starts on its device", async () => {
  const { device, open } = await startApp();
  await open();
  const { preferences } = device.connect();
  // Seeing the page isn't enough: the version must have reached the device's stored preferences,
  // which can take a while.
  await expect.poll(async () => (await preferences.load("plain")).preferences_version, { timeout: 10_000 }).toBe(5);
});

browserTest("a broken database is replaced when the user agrees, and the app goes on", async () => {
  const { device, open } = await startApp(signedIn);
  // The file is overwritten before the page opens, so the app meets it at its start. These 5000
  // characters are no SQLite database.
  writeFileSync(join(device.directory, "base/db.sqlite"), "noise".repeat(1000));
  const page = await open();
  await page.getByRole("button", { name: "Wipe data" }).click();
  // The first press just asks; the button of the same name in the dialog wipes.
  await page.getByRole("dialog").getByRole("button", { name: "Wipe data" }).click();
  await page.getByRole("navigation").waitFor();
});

browserTest("a page that has lost its device claims nothing, and comes back with the device", async () => {
  const { device, addProfile, open, killHost } = await startApp(signedIn);
  device.scenarios.speed = 10;
  await addProfile();
  const page = await open();
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await button("Tap to connect").tap();
  await button("Connected").waitFor();
  const startHost = await killHost();
  await button("Connected").waitFor({ state: "hidden" });
  // A failed request shows that the page is already trying to come back while the host is still
  // away.
  await page.waitForEvent("requestfailed");
  const restartHost = async (script: Route) => {
    // Ends the host and starts it again at once, before the first script is let through. Later
    // scripts pass untouched.
    await (await killHost())();
    await script.continue();
  };
  await page.route("**/*.js", restartHost, { times: 1 }); // the page is half loaded by then
  await startHost();
  await button("Tap to connect").tap();
  await button("Connected").waitFor();
});

browserTest("a foreign page gets nothing, even with the token of the app's own", async () => {
  const { url, open } = await startApp();
  const page = await open();
  const token = await page.locator("meta[name=device-token]").getAttribute("content");
  // The test itself answers for this address, so the page has another origin without any network.
  await page.route("http://foreign.example/", (route) => route.fulfill({ contentType: "text/html", body: "" }));
  await page.goto("http://foreign.example/");

  const connects = (address: string) =>
    new Promise((resolve) => {
      const socket = new WebSocket(address);
      socket.onopen = () => resolve(true);
      socket.onerror = () => resolve(false);
    });
  const reads = (address: string) =>
    fetch(address).then(
      () => true,
      () => false,
    );
  // The token is the right one, so it must be the foreign origin that gets the connection refused.
  expect(await page.evaluate(connects, `${url.replace("http", "ws")}/platform?token=${token}`)).toBe(false);
  // The browser rejects a fetch from another origin unless the answer permits it, and here it must
  // not.
  expect(await page.evaluate(reads, url)).toBe(false);
});
