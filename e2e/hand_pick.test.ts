/*
 * Takes a profile of 200 proxies through the dialog for picking them by hand: connect, walk the
 * rows by arrow keys, search, pick two and apply. Afterwards it opens the dialog twice more and
 * leaves it unconfirmed, checking in the service's settings that the two picks are in force again.
 */
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("of many proxies only those run that the user picks by hand", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  device.scenarios.speed = 10;
  // Counting from 1000 gives every name four digits, so "Proxy 1007" can't match a second one by
  // its beginning.
  const nameOf = (i: number) => `Proxy ${1000 + i} with a name that is longer than its row`;
  await addProfile(Array.from({ length: 200 }, (_, i) => `trojan://s@a${i}.example:443#${nameOf(i)}`).join("\n"));
  const page = await open("/home/proxies");
  const main = page.getByRole("main");
  const dialog = page.getByRole("dialog", { name: "Choose proxies" });
  const openDialog = () => main.getByRole("button", { name: "How many to keep running" }).first().click();
  await openDialog();
  await page.getByRole("dialog").getByRole("button", { name: "Choose the proxies yourself" }).click();

  await dialog.getByRole("button", { name: "Connect", exact: true }).click();
  await dialog.getByRole("button", { name: "Test delay" }).waitFor(); // from now on it shows those that answer
  await dialog.getByText("200 shown").waitFor();
  expect(await dialog.getByRole("listitem").count()).toBeLessThan(40); // only what is seen
  // Content wider than its box means that the long name pushes the row out instead of being cut.
  const isTooWide = (row: Element) => row.scrollWidth > row.clientWidth;
  expect(await dialog.getByRole("listitem").first().evaluate(isTooWide)).toBe(false);
  // Down passes below the floating buttons.
  await dialog.getByRole("listitem").first().getByRole("button").focus();
  // Focus starts on row 1, so 13 presses lead to row 14. The position comes from aria-posinset
  // because the DOM holds just part of the list. Waiting for the row after it makes sure that the
  // next press has somewhere to go.
  for (let row = 2; row <= 14; row++) {
    await page.keyboard.press("ArrowDown");
    await expect.poll(() => dialog.locator("li:focus-within").getAttribute("aria-posinset")).toBe(`${row}`);
    await dialog.locator(`[aria-posinset="${row + 1}"]`).waitFor();
  }
  for (const name of ["Proxy 1150", "Proxy 1007"]) {
    await dialog.getByRole("textbox", { name: "Search", exact: true }).fill(name);
    await dialog.getByRole("button", { name }).click();
  }
  // A remote control gets to the tests from the end of any row.
  for (const name of ["Speed test", "Test delay"]) {
    await page.keyboard.press("ArrowRight");
    await dialog.getByRole("button", { name }).and(page.locator(":focus")).waitFor();
  }
  await dialog.getByRole("button", { name: "Use these 2" }).click();
  await dialog.waitFor({ state: "detached" });
  await expect.poll(() => main.getByRole("listitem").count()).toBe(4); // two groups come before them
  await main.getByRole("button", { name: "Proxy 1150" }).waitFor();

  // The dialog wakes all proxies to test them. Neither Cancel nor the end of the app leaves them running.
  const picked = async () => (await device.vpnService()).settingsOf("background")["keep-tags"];
  // The first round leaves by Cancel, the second by a reload, which ends the page without closing
  // the dialog.
  for (const leave of [() => dialog.getByRole("button", { name: "Cancel" }).click(), () => page.reload()]) {
    await main.locator("[aria-busy=false]").getByRole("button", { name: "Your picks" }).click();
    await dialog.getByText("200 shown").waitFor();
    // While the dialog is open the setting is absent, so no proxy is held back; after leaving, it
    // must list two tags again.
    expect(await picked()).toBeUndefined();
    await leave();
    await expect.poll(picked).toHaveLength(2);
  }
});
