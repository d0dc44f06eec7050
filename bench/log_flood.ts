/*
 * Writes 10,000 warnings to the device's log at 1,000 a second while a slowed phone shows the logs
 * page, then prints the longest task and the thread's share.
 */
import { setTimeout as pass } from "node:timers/promises";
import { chromiumPath } from "../e2e/chromium.ts";
import { watchThread } from "./main_thread.ts";
import { inPhoneApp } from "./phone_app.ts";

const linesPerSecond = 1000;
const seconds = 10;

/** The logs page with its largest buffer, which is full for half of the time. */
export async function logFlood() {
  if (!chromiumPath) return console.log("the logs page: not measured without Chromium");
  const setting = { proxies: 1, path: "/settings/logs", preferences: { "log-buffer-size": 5000 } };
  const { longestTask, share } = await inPhoneApp(setting, async (page, device) => {
    const { log } = await device.vpnService();
    const lines = seconds * linesPerSecond;
    const thread = await watchThread(page, async () => {
      const start = performance.now();
      for (let line = 1; line <= lines; line++) {
        const early = start + (1000 * line) / linesPerSecond - performance.now();
        if (early > 0) await pass(early);
        log.write({ type: "singbox", level: "warn", message: messageOf(line) });
      }
    });
    // Waits outside the measured action, so the search for the text doesn't count.
    await page.getByText(messageOf(lines)).waitFor({ timeout: 2000 }); // a page that lags behind doesn't follow
    return thread;
  });
  console.log(
    `the logs page following ${linesPerSecond} lines a second, slowed: longest task ${longestTask} ms, ` +
      `${Math.round(100 * share)} % of the thread`,
  );
}

const messageOf = (line: number) =>
  `[${line} 12ms] outbound/trojan[Server ${line % 50}]: outbound connection to www.site${line}.example:443`;
