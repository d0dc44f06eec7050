import { expect } from "vitest";
import { Db } from "../src/core/db/db.ts";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("of a thousand profiles few are drawn, and each can be moved by mouse and by remote control", async () => {
  const { device, open } = await startApp(signedIn);
  const { database, files, disconnect } = device.connect();
  const db = new Db(database, `${(await files.directories()).baseDir}/db.sqlite`);
  const rows = Array.from({ length: 1000 }, (_, i) => {
    const lastUpdate = new Date(Date.now() - i * 60_000);
    return db
      .insertInto("profileEntries")
      .values({ id: `${i}`, type: "local", active: i === 0, name: `P${i}`, lastUpdate });
  });
  await db.batch(rows);
  await disconnect();

  const page = await open("/", { viewport: { width: 1000, height: 720 }, hasTouch: false });
  await page.getByRole("button", { name: "Profiles", exact: true }).click();
  const tiles = page.getByRole("listitem");
  const names = () =>
    tiles.evaluateAll((tiles) =>
      tiles
        .sort((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)
        .slice(0, 5)
        .map((tile) => tile.textContent),
    );
  await expect.poll(names).toEqual(["P0", "P1", "P2", "P3", "P4"]);
  expect(await tiles.count()).toBeLessThan(40);

  const handle = (name: string) => tiles.filter({ hasText: name }).getByRole("button", { name: "Drag to reorder" });
  await handle("P1").first().dragTo(handle("P3"));
  await expect.poll(names).toEqual(["P0", "P2", "P3", "P1", "P4"]);
  await handle("P4").focus();
  for (const key of ["Enter", "ArrowUp", "ArrowUp", "Enter"]) await page.keyboard.press(key);
  await expect.poll(names).toEqual(["P0", "P2", "P4", "P3", "P1"]);

  // On a phone they lie on a sheet, which stays where it was pulled.
  const phone = await open();
  await phone.getByRole("heading", { name: "P0" }).tap();
  const sort = phone.getByRole("button", { name: "Sort", exact: true });
  await sort.waitFor();
  const sheet = phone.locator(".MuiDrawer-paper");
  await sheet.evaluate((sheet) => sheet.scrollTo(0, 5000));
  await sort.tap();
  await phone.getByRole("radiogroup").waitFor();
  expect(await sheet.evaluate((sheet) => sheet.scrollTop)).toBeGreaterThan(2000);
});
