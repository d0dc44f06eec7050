import { readFileSync } from "node:fs";
import { chromium } from "playwright-core";
import { chromiumPath } from "../e2e/chromium.ts";
import { createDevice } from "../host/device/create_device.ts";
import { serveApp } from "../host/serve_app.ts";
import { compare } from "./compare.ts";

/** Until the app can be used, against a page that loads the same bundle and shows a fixed text. */
export async function startUp() {
  if (!chromiumPath) return console.log("start-up: not measured without Chromium");
  const device = createDevice();
  const { preferences } = device.connect();
  await preferences.write("plain", "intro_completed", true);
  await preferences.write("plain", "larkfell_logged_in", true);
  const app = await serveApp({ device, pageFolder: "dist" });
  const browser = await chromium.launch({ executablePath: chromiumPath });

  const staticPage = readFileSync("dist/index.html", "utf8")
    .replace(
      /<script type="module" crossorigin src="([^"]+)"><\/script>/,
      '<link rel="modulepreload" crossorigin href="$1">',
    )
    .replace('<div id="root"></div>', "<nav>Korvane</nav>")
    .replace(/<div id="splash">.*?<\/div>/, "");

  const open = async (isStatic: boolean) => {
    const context = await browser.newContext({ viewport: { width: 412, height: 915 } });
    const page = await context.newPage();
    if (isStatic)
      await page.route(`${app.url}/`, (route) => route.fulfill({ contentType: "text/html", body: staticPage }));
    await page.goto(app.url, { waitUntil: isStatic ? "load" : "commit" });
    await page.locator("nav").waitFor();
    await page.locator("#splash").waitFor({ state: "detached" });
    await context.close();
  };
  await open(false); // the device makes its database and identity once
  await compare("start-up", { ours: () => open(false), yardstick: () => open(true) });

  await browser.close();
  await app.close();
  await device.close();
}
