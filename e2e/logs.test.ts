/*
 * Checks the log page's scrolling and its sharing. Pausing and resuming the log serves as the
 * means to add records, and a core log written beforehand holds a password that must not reach the
 * shared file.
 */
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("the log stays at its newest line until the user scrolls up, and is shared without secrets", async () => {
  // A buffer of 30 records fills quickly, so new ones soon push out the oldest.
  const { device, open } = await startApp({ ...signedIn, "log-filter-level": "FINEST", "log-buffer-size": 30 });
  const { files } = device.connect();
  const { workingDir } = await files.directories();
  await files.makeDirectory(`${workingDir}/data`);
  await files.write(
    `${workingDir}/data/box.log`,
    new TextEncoder().encode("dial trojan://word@vpn.example: refused\n"),
  );

  const page = await open("/settings/logs");
  const main = page.getByRole("main", { name: "Logs" });
  const logMore = async () => {
    // A click of the browser's driver would scroll while the page still comes in.
    await main.getByRole("button", { name: "Pause", exact: true }).dispatchEvent("click");
    await main.getByRole("button", { name: "Resume", exact: true }).dispatchEvent("click");
    await main.getByRole("button", { name: "Pause", exact: true }).waitFor();
  };
  const newest = main.getByRole("listitem").last();
  await logMore();
  await expect.poll(() => newest.textContent()).toContain("resuming");
  // What is left to scroll below the view; under two pixels allows for fractions.
  await expect
    .poll(() => main.evaluate((view) => view.scrollHeight - view.clientHeight - view.scrollTop))
    .toBeLessThan(2);
  await main.evaluate((view) => view.scrollBy(0, -300));
  // The line's height on the screen, not in the list: it must stay put although records above it
  // vanish.
  const place = async () => Math.round((await main.getByText("app state: resumed").boundingBox())?.y ?? 0);
  const before = await place();
  await logMore(); // the oldest records go
  await expect.poll(place).toBe(before);

  await main.getByRole("button", { name: "Share", exact: true }).click();
  await page.getByText("Everything the core recorded").click();
  await expect.poll(() => device.recorded.shares.length).toBe(1);
  const shared = await files.read(device.recorded.shares[0]?.path ?? "");
  // The password "word" has become three asterisks, while the host and the message remain
  // readable.
  expect(new TextDecoder().decode(shared)).toContain("dial trojan://***@vpn.example: refused");
});
