/*
 * Drives the list of profiles with rows written straight into the database, which spares adding
 * them by hand and sets their age and state exactly. One test takes five profiles through sorting,
 * pinning, updating and deleting, with a local server as their provider. The other takes a
 * thousand, to see how few are drawn and how they are reordered. Orders are read from positions on
 * the screen and polled until they settle.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { expect, onTestFinished } from "vitest";
import type { DevelopmentDevice } from "../host/device/create_device.ts";
import { Db } from "../src/core/db/db.ts";
import type { NewProfileEntry } from "../src/core/db/tables.ts";
import { browserTest, signedIn, startApp } from "./app.ts";

const desktop = { viewport: { width: 1000, height: 720 }, hasTouch: false };

/**
 * Opens a connection of its own and closes it after the insert. Both tests call it before they
 * open a page, so the app finds the rows when it first loads.
 */
async function store(device: DevelopmentDevice, rows: readonly NewProfileEntry[]) {
  const { database, files, disconnect } = device.connect();
  const db = new Db(database, `${(await files.directories()).baseDir}/db.sqlite`);
  await db.batch(rows.map((row) => db.insertInto("profileEntries").values(row)));
  await disconnect();
}

/** The first five, from top to bottom. */
const namesOn = (page: Page) =>
  page.locator("main li h2").evaluateAll((names) =>
    names
      .sort((a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top)
      .slice(0, 5)
      .map((name) => name.textContent),
  );

browserTest(
  "profiles are sorted, pinned, updated and chosen, and only those are deleted that the user ticks",
  async () => {
    // Gives three kinds of answer: Work gets a usable link, Cut loses its connection without a
    // response, and any other path, such as /Lost or /Gone, gets a 404. Port 0 lets the system
    // choose a free one.
    const provider = createServer(({ url }, response) => {
      if (url === "/Cut") response.destroy();
      else if (url === "/Work") response.end("vless://id@a.example:443#A");
      else response.writeHead(404).end();
    }).listen(0, "127.0.0.1");
    onTestFinished(() => void provider.close());
    // The port is known only once the server listens; before that, address() gives null.
    await once(provider, "listening");
    const { device, open } = await startApp(signedIn);
    // Home is local and active, the others are remote. The index sets the age: Home was updated 4
    // days ago, Work 5, Lost 6, Gone 7 and Cut 8.
    await store(
      device,
      ["Home", "Work", "Lost", "Gone", "Cut"].map((name, i) => ({
        id: name,
        name,
        type: i === 0 ? "local" : "remote",
        active: i === 0,
        url: `http://127.0.0.1:${(provider.address() as AddressInfo).port}/${name}`,
        lastUpdate: new Date(Date.now() - (4 + i) * 24 * 3_600_000),
      })),
    );
    const page = await open("/", desktop);
    const names = () => namesOn(page);
    const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
    const tile = (name: string) => page.getByRole("listitem").filter({ hasText: name });
    const choose = async (name: string, action: string) => {
      await tile(name).getByRole("button", { name: "Show more" }).click();
      await page.getByRole("menuitem", { name: action, exact: true }).click();
    };
    const ticked = () => page.getByRole("checkbox", { checked: true }).locator("bdi").allTextContents();

    await press("Profiles");
    await press("Sort");
    await page.getByRole("radio", { name: "Alphabetically" }).click();
    await page.keyboard.press("Escape");
    // Home, the active profile, stays in front although Cut comes before it in the alphabet; the
    // rest follow by name.
    await expect.poll(names).toEqual(["Home", "Cut", "Gone", "Lost", "Work"]);
    await choose("Work", "Delete");
    await press("Cancel");
    await choose("Work", "Pin");
    // Work is still there, as its deletion was cancelled, and the pin has brought it from the end
    // to the place behind Home.
    await expect.poll(names).toEqual(["Home", "Work", "Cut", "Gone", "Lost"]);

    // A connection that is cut says nothing against a subscription.
    await press("Update subscriptions");
    await page.getByRole("checkbox", { name: "Cut" }).waitFor();
    // The two that answered with 404 are ticked beforehand. Cut is offered as well, but the user
    // would have to tick it. The boxes are read once, hence the wait above.
    expect(await ticked()).toEqual(["Gone", "Lost"]);
    // This takes the tick from Lost and leaves Gone, so the button counts 1.
    await page.getByRole("checkbox", { name: "Lost" }).click();
    await press("Delete 1");
    await page.getByRole("checkbox", { name: "Gone" }).waitFor({ state: "detached" });
    await press("Close");
    await press("Remove inactive subscriptions");
    await press("Cancel");
    // Opened again after the cancelling, the dialog must still find Lost, and again leave Cut
    // without a tick.
    await press("Remove inactive subscriptions");
    await expect.poll(ticked).toEqual(["Lost"]);
    await press("Delete 1");
    await expect.poll(names).toEqual(["Home", "Work", "Cut"]);

    await tile("Work").getByRole("heading").click();
    await page.getByRole("main").getByRole("button", { name: "Active profile name: “Work”" }).waitFor();
    await press("Add profile");
    await page.getByRole("switch", { name: "Free" }).click();
    await page.getByRole("button", { name: "Open Harbour" }).click();
    await press("Continue");
    await page.getByRole("main").getByRole("button", { name: "“Open Harbour”" }).waitFor();
  },
);

// With so many rows the list can draw just a part of them, and moving a profile has to work all
// the same.
browserTest("of a thousand profiles few are drawn, and each can be moved by mouse and by remote control", async () => {
  const { device, open } = await startApp(signedIn);
  await store(
    device,
    Array.from({ length: 1000 }, (_, i) => {
      // Each profile is a minute older than the one before, so newest first means P0, P1, P2 and
      // so on.
      const lastUpdate = new Date(Date.now() - i * 60_000);
      return { id: `${i}`, type: "local", active: i === 0, name: `P${i}`, lastUpdate };
    }),
  );

  const page = await open("/", desktop);
  await page.getByRole("button", { name: "Profiles", exact: true }).click();
  const tiles = page.getByRole("listitem");
  const names = () => namesOn(page);
  await expect.poll(names).toEqual(["P0", "P1", "P2", "P3", "P4"]);
  expect(await tiles.count()).toBeLessThan(40);

  // The filter matches parts of a text: P1 also finds P10 to P19 where they are drawn, which is
  // why its first match is taken below.
  const handle = (name: string) => tiles.filter({ hasText: name }).getByRole("button", { name: "Drag to reorder" });
  await handle("P1").first().dragTo(handle("P3"));
  // P1 has taken the place of P3, and P2 and P3 have moved up by one.
  await expect.poll(names).toEqual(["P0", "P2", "P3", "P1", "P4"]);
  await handle("P4").focus();
  // Enter picks the profile up, two steps up carry it from the fifth place to the third, and the
  // second Enter puts it down.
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
  // Opening the sort options must not send the sheet back to its top; the scroll position would
  // then be near 0.
  expect(await sheet.evaluate((sheet) => sheet.scrollTop)).toBeGreaterThan(2000);
});
