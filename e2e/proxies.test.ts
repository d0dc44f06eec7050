import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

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
