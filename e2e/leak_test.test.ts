/*
 * Runs the leak test against simulated services whose faults are switched on by name. One test
 * goes through a DNS leak, its repair and a torrent leak in the same session, so each verdict must
 * replace the one before.
 */
import { afterEach } from "vitest";
import { leakScenarios } from "../host/outside/leak_test_services.ts";
import { browserTest, signedIn, startApp } from "./app.ts";

// The set belongs to the module, so a scenario left in it would carry over into a later test.
afterEach(() => leakScenarios.clear());

browserTest("the leak test runs once connected, shows a leak until it is mended, and counts a torrent's", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  device.scenarios.speed = 10;
  await addProfile();
  leakScenarios.add("dns-leak");
  const page = await open();
  await page.getByRole("button", { name: "Leak test" }).tap();
  await page.getByRole("button", { name: "Connect", exact: true }).tap();
  await page.getByText("Your connection leaks").waitFor();
  await page.getByRole("button", { name: "DNS settings" }).waitFor(); // what is wrong opens by itself
  leakScenarios.clear();
  await page.getByRole("button", { name: "Test again" }).first().tap();
  await page.getByText("No leaks found").waitFor();
  await page.getByRole("img", { name: "Germany" }).first().waitFor();

  leakScenarios.add("torrent-leak");
  // The clock is replaced after the first part has run in real time. The ten seconds before the
  // tracker is asked can then be skipped.
  await page.clock.install();
  await page.getByRole("button", { name: /^Torrent/ }).tap();
  await page.getByRole("button", { name: "Get a magnet link" }).press("Enter"); // a tap may miss it while the card opens
  await page.getByText("its only tracker, at address-leak.example").waitFor();
  await page.clock.fastForward(10_000); // to the first question to the tracker
  await page.getByText("Your connection leaks").waitFor();
});
