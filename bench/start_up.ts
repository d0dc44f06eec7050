import { readFileSync } from "node:fs";
import { chromium, type Page } from "playwright-core";
import { chromiumPath } from "../e2e/chromium.ts";
import { createDevice } from "../host/device/create_device.ts";
import { serveApp } from "../host/serve_app.ts";
import { compareTimes } from "./compare.ts";
import { newSlowPhone } from "./slow_phone.ts";

/** What a page has needed since it was asked for. */
interface Cost {
  readonly milliseconds: number;
  readonly requests: number;
  /** Every message to the device counts. */
  readonly calls: number;
}

/** Until the app can be used, against a page that runs the same bundle and shows a fixed text. */
export async function startUp() {
  if (!chromiumPath) return console.log("start-up: not measured without Chromium");
  const device = createDevice();
  const { preferences } = device.connect();
  await preferences.write("plain", "intro_completed", true);
  await preferences.write("plain", "larkfell_logged_in", true);
  const app = await serveApp({ device, pageFolder: "dist" });
  const browser = await chromium.launch({ executablePath: chromiumPath });
  const newPhone = () => browser.newPage({ viewport: { width: 412, height: 915 } });

  await openApp(await newPhone(), app.url); // the device makes its database and identity once
  await compareTimes("start-up", {
    ours: async () => (await openApp(await newPhone(), app.url)).usable.milliseconds,
    yardstick: async () => openStaticPage(await newPhone(), app.url),
  });

  const slowed = [];
  for (let round = 0; round < 3; round++) slowed.push(await openApp(await newSlowPhone(browser), app.url));
  const { usable, uncovered } = slowed.reduce((a, b) => (a.usable.milliseconds < b.usable.milliseconds ? a : b));
  console.log(`start-up, slowed, until the splash begins to fade: ${describe(usable)}`);
  console.log(`start-up, slowed, until the splash is gone: ${describe(uncovered)}`);

  await browser.close();
  await app.close();
  await device.close();
}

const describe = ({ milliseconds, requests, calls }: Cost) =>
  `${milliseconds.toFixed(0)} ms, ${requests} requests, ${calls} calls to the device`;

/** The app is usable with the first frame that shows it through the splash, which takes no taps from then on. */
async function openApp(page: Page, url: string) {
  await page.addInitScript(`${meter}
    window.usable = costWhen(() => document.querySelector("nav") && splash()?.style.pointerEvents === "none");
    window.uncovered = costWhen(() => document.querySelector("nav") && !splash());`);
  await page.goto(url, { waitUntil: "commit" });
  const costs = { usable: await page.evaluate<Cost>("usable"), uncovered: await page.evaluate<Cost>("uncovered") };
  await page.close();
  return costs;
}

/** This page lacks the device's token, so its bundle runs up to the socket and no further. */
async function openStaticPage(page: Page, url: string) {
  const body = readFileSync("dist/index.html", "utf8")
    .replace('<div id="root"></div>', "<nav>Korvane</nav>")
    .replace(/<div id="splash">.*?<\/div>/, "");
  await page.route(`${url}/`, (route) => route.fulfill({ contentType: "text/html", body }));
  await page.addInitScript(`${meter}
    window.shown = costWhen(() => document.readyState === "complete");`);
  await page.goto(url, { waitUntil: "commit" });
  const { milliseconds } = await page.evaluate<Cost>("shown");
  await page.close();
  return milliseconds;
}

/** Measures inside the page: from outside, opening a tab and the pauses between two looks would count too. */
const meter = `
  const splash = () => document.getElementById("splash");
  let calls = 0;
  const { send } = WebSocket.prototype;
  WebSocket.prototype.send = function (message) {
    calls++;
    send.call(this, message);
  };
  async function costWhen(isReached) {
    do await new Promise(requestAnimationFrame);
    while (!isReached());
    await new Promise((resolve) => setTimeout(resolve)); // the frame is drawn by then
    return { milliseconds: performance.now(), requests: performance.getEntriesByType("resource").length, calls };
  }`;
