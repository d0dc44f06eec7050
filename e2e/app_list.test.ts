/*
 * Drives the per-app proxy settings on a device with 502 installed apps and checks each change in
 * the stored exclude list. The steps build on one another: an automatic pick is swapped by hand
 * for another app, its restoring is undone, and what remains goes to the clipboard, is cleared and
 * is imported again.
 */
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("apps are selected automatically, by hand and from a backup, among hundreds", async () => {
  const { device, open } = await startApp({ ...signedIn, region: "ir", per_app_proxy_enabled: true });
  const others = Array.from({ length: 500 }, (_, index) => `example.other${index} Other ${index}`);
  device.installedApps.text = ["example.townhall.gov Town Hall", "example.zither Zither", ...others].join("\n");
  const { preferences } = device.connect();
  // Reads the stored value through a connection of the test's own, so a poll on it passes once the
  // page's change is saved.
  const bypassed = async () => (await preferences.load("plain")).per_app_proxy_exclude_list;

  const page = await open("/settings/routing-options");
  await page.getByRole("switch", { name: "Auto selection based on Iran" }).click();
  await expect.poll(bypassed).toBe("example.townhall.gov"); // so that it comes first in the list
  await page.getByText("Choose apps").click();
  const box = (name: string) => page.locator("[role=checkbox]", { hasText: name });
  await box("Town Hall").click();
  await page.getByRole("button", { name: "Search", exact: true }).click();
  // The odd case shows that the search ignores case: "zITH" has to find "Zither".
  await page.getByRole("textbox", { name: "Search", exact: true }).fill("zITH");
  await box("Zither").click();
  await expect.poll(bypassed).toBe("example.zither");
  expect(await page.locator("[role=checkbox]").count()).toBe(1);

  await page.getByRole("button", { name: "Back", exact: true }).click();
  await page.getByText("1 removed · 1 added").waitFor();
  await page.getByRole("button", { name: "Restore 1 auto pick" }).click();
  // Restoring adds the dropped app to the one picked by hand, joined by a semicolon.
  await expect.poll(bypassed).toBe("example.townhall.gov;example.zither");
  await page.getByRole("button", { name: "Undo", exact: true }).click();
  await expect.poll(bypassed).toBe("example.zither");

  const choose = async (item: string) => {
    await page.getByRole("button", { name: "Show more" }).last().click();
    await page.getByRole("menuitem", { name: item }).click();
  };
  await choose("Copy selection to clipboard");
  await page.getByText("Copied to clipboard").waitFor();
  await choose("Clear all selections");
  await expect.poll(bypassed).toBe("");
  await choose("Import selection from clipboard");
  await page.getByRole("dialog").getByRole("button", { name: "OK" }).click();
  await expect.poll(bypassed).toBe("example.zither");
  // With the search closed the list holds 502 apps again, yet fewer than 30 rows may be in the
  // DOM.
  await expect.poll(() => page.locator("[role=checkbox]").count()).toBeLessThan(30);
});
