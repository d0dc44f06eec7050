import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

const television = { viewport: { width: 1280, height: 720 }, hasTouch: false };

browserTest("one of many proxies is picked, and carries the traffic", async () => {
  const { device, addProfile, open } = await startApp({ ...signedIn, proxies_sort_mode: "name" });
  device.scenarios.speed = 10;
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
  await keyboard.down("Enter");
  await page.getByRole("dialog").getByRole("button", { name: "Close" }).focus();
  await page.evaluate(() => addEventListener("click", () => document.body.toggleAttribute("data-tapped", true)));
  await keyboard.down("Enter"); // a repeat
  await keyboard.up("Enter");
  expect(await page.locator("[data-tapped]").count()).toBe(0);
  await keyboard.press("Enter");
  expect(await button("Proxy 1").getAttribute("aria-pressed")).toBe("false");
  // Down and up in one task, or a busy machine would make a long press of it.
  await button("Proxy 0").evaluate((row) => {
    row.focus();
    const key = { key: "Select", bubbles: true, cancelable: true };
    for (const type of ["keydown", "keyup"]) row.dispatchEvent(new KeyboardEvent(type, key));
  });
  await main.getByRole("button", { name: "Proxy 0", pressed: true }).waitFor();

  await keyboard.press("ArrowRight"); // to the row's own delay
  await keyboard.press("ArrowRight");
  await main.locator(".MuiFab-root:focus").waitFor();
  await keyboard.press("ArrowRight");
  await keyboard.press("Enter");
  await page.getByRole("menuitemcheckbox", { name: "Signal style", checked: false }).press("Enter");
  await button("Show more").press("Enter");
  await page.getByRole("menuitemcheckbox", { name: "Signal style", checked: true }).waitFor();
});
