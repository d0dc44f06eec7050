/*
 * Tests the page of proxies as a list too long to draw whole and as a grid for a remote control.
 * Each test adds its proxies as links, connects, and opens the page through the button of the
 * active proxy. Sorting by name is set in the preferences, so the place of a proxy follows from
 * its number. Key presses are checked by what has the focus or is pressed afterwards.
 */
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

const television = { viewport: { width: 1280, height: 720 }, hasTouch: false };

browserTest("one of many proxies is picked, and carries the traffic", async () => {
  const { device, addProfile, open } = await startApp({ ...signedIn, proxies_sort_mode: "name" });
  device.scenarios.speed = 10;
  // Counting from 1000 gives all names four digits, so their order by name is also their order by
  // number, and Proxy 1003 is near the top.
  await addProfile(Array.from({ length: 200 }, (_, i) => `trojan://s@a${i}.example:443#Proxy ${1000 + i}`).join("\n"));
  const page = await open();
  const main = page.getByRole("main");
  await main.getByRole("button", { name: "Tap to connect" }).click();
  await main.getByRole("button", { name: "Active proxy" }).click();
  await main.getByRole("button", { name: "Proxy 1003" }).click();
  await main.getByRole("button", { name: "Proxy 1003", pressed: true }).waitFor();
  expect(await main.getByRole("listitem").count()).toBeLessThan(40); // only what is seen
  await page.goBack();
  await main.getByRole("button", { name: "Active proxy: Proxy 1003" }).waitFor();
});

browserTest("a remote control holds OK for a proxy's dialog, and is two steps from the delay test", async () => {
  const { device, addProfile, open } = await startApp({ ...signedIn, proxies_sort_mode: "name" });
  device.scenarios.speed = 10;
  await addProfile(Array.from({ length: 8 }, (_, i) => `trojan://s@a${i}.example:443#Proxy ${i}`).join("\n"));
  const page = await open("/", television);
  const { keyboard } = page;
  const main = page.getByRole("main", { name: "Proxies" }); // the home page names the proxy in use, too
  const button = (name: string) => main.getByRole("button", { name, exact: true });
  await page.getByRole("button", { name: "Tap to connect" }).click();
  await page.getByRole("main").getByRole("button", { name: "Active proxy" }).press("Enter");
  await button("Test again").waitFor(); // the rows have their final places

  await button("Proxy 1").focus();
  // The key stays down until the dialog has opened, as in a long press. The dialog must open
  // during the hold, not on release.
  await keyboard.down("Enter");
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).focus();
  // The listener is added while the key is held, and marks the body at any click from here on.
  await page.evaluate(() => addEventListener("click", () => document.body.toggleAttribute("data-tapped", true)));
  await keyboard.down("Enter"); // a repeat
  await keyboard.up("Enter");
  // Close has the focus while the old press goes on, but neither its repeat nor its release may
  // click it. Otherwise the dialog would shut as soon as the user let go.
  expect(await page.locator("[data-tapped]").count()).toBe(0);
  await keyboard.press("Enter");
  // The long press has opened the dialog without picking the proxy. Finding the button by role
  // also shows that the dialog no longer covers the page.
  expect(await button("Proxy 1").getAttribute("aria-pressed")).toBe("false");
  // Down and up in one task, or a busy machine would make a long press of it.
  await button("Proxy 0").evaluate((row) => {
    row.focus();
    // Select has to work like Enter. The events bubble, so that a handler further up the tree gets
    // them too.
    const key = { key: "Select", bubbles: true, cancelable: true };
    for (const type of ["keydown", "keyup"]) row.dispatchEvent(new KeyboardEvent(type, key));
  });
  await main.getByRole("button", { name: "Proxy 0", pressed: true }).waitFor();

  await main.getByRole("listitem").nth(1).getByRole("button").first().focus(); // in the last column
  await keyboard.press("ArrowRight"); // to the row's own delay
  await keyboard.press("ArrowRight");
  // The two steps are from the proxy to its own delay, and from there to the floating button.
  await main.locator(".MuiFab-root:focus").waitFor();
  await keyboard.press("ArrowRight");
  await keyboard.press("Enter");
  await page.getByRole("menuitemcheckbox", { name: "Signal style", checked: false }).press("Enter");
  // The menu is opened a second time to read the new state.
  await button("Show more").press("Enter");
  await page.getByRole("menuitemcheckbox", { name: "Signal style", checked: true }).waitFor();
});

browserTest("a remote control walks the grid, and keeps its place when the columns change", async () => {
  const { device, addProfile, open } = await startApp({ ...signedIn, proxies_sort_mode: "name" });
  device.scenarios.speed = 10;
  await addProfile(Array.from({ length: 300 }, (_, i) => `trojan://s@a${i}.example:443#Proxy ${1000 + i}`).join("\n"));
  const page = await open("/", television);
  const main = page.getByRole("main", { name: "Proxies" });
  await page.getByRole("button", { name: "Tap to connect" }).click();
  await page.getByRole("main").getByRole("button", { name: "Active proxy" }).press("Enter");
  await main.getByRole("button", { name: "Test again" }).waitFor();
  const asleep = main.getByRole("list").last();
  // Items of one column share their left edge, so the number of different left edges is the number
  // of columns.
  const columns = () =>
    asleep.evaluate((list) => new Set([...list.children].map((item) => item.getBoundingClientRect().x)).size);
  /** Gives the number of the proxy that has the focus afterwards, if that is in sight. */
  const press = async (...keys: string[]) => {
    // Called without keys, it moves nothing and just reads the place.
    for (const key of keys) await page.keyboard.press(`Arrow${key}`);
    return page.evaluate(() => {
      const item = document.activeElement?.closest("li");
      // Without a focused row this is -1, which counts as out of sight and gives undefined. A lost
      // focus therefore fails the comparisons below.
      const top = item?.getBoundingClientRect().top ?? -1;
      return top >= 0 && top < innerHeight ? Number(item?.ariaPosInSet) : undefined;
    });
  };

  await asleep.getByRole("button").first().focus();
  await asleep.locator('[aria-posinset="6"]').waitFor();
  // There are two columns here. The first Right goes to the delay of 1, the second to 2, and Down
  // to 4. Left and Up then lead over 3 back to 1.
  expect(await press("Right", "Right", "Down")).toBe(4); // past the first one's delay
  expect(await press("Left", "Up")).toBe(1);
  // All in one task: the list has no time to draw more rows.
  await page.evaluate(() => {
    // Thirty repeats come faster than rows can be drawn. The focus must wait at a row that exists
    // instead of getting lost.
    const key = { key: "ArrowDown", repeat: true, bubbles: true, cancelable: true };
    for (let i = 0; i < 30; i++) document.activeElement?.dispatchEvent(new KeyboardEvent("keydown", key));
  });
  expect(await press()).toBeGreaterThan(1);

  // Each try of the poll presses Down once more, so this walks on until it is past the 60th proxy.
  await expect.poll(() => press("Down"), { interval: 10 }).toBeGreaterThan(60);
  const place = await press();
  for (const [width, height, count] of [
    [1920, 1080, 4],
    [800, 600, 1],
    [1280, 720, 2],
  ] as const) {
    await page.setViewportSize({ width, height });
    await expect.poll(columns).toBe(count);
    // The same proxy must keep the focus and still be in sight, though its row differs: with four
    // columns it lies much higher up than with one.
    expect(await press()).toBe(place);
    expect(await asleep.getByRole("listitem").count()).toBeLessThan(100); // only what is seen
  }
  // Asks what lies topmost in the middle of the window, level with the button. It has to be part
  // of the list, not a bar around the button that would swallow taps.
  const isListBeside = (button: Element) =>
    !!document.elementFromPoint(innerWidth / 2, button.getBoundingClientRect().y)?.closest("ul");
  expect(await main.locator(".MuiFab-root").evaluate(isListBeside)).toBe(true); // and takes the taps there
});
