/*
 * Times how long a page in Chromium takes to add a subscription of 10,000 links, against fetching
 * and parsing the same text in Node.js and writing the result to a file. A local HTTP server plays
 * the provider, Vite builds the page from bench/page, and the host serves it on a fresh device.
 * Both sides draw addresses from one counter, and the page's longest task is printed after the
 * comparison.
 */
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { create } from "@bufbuild/protobuf";
import { chromium } from "playwright-core";
import { build } from "vite";
import { chromiumPath } from "../e2e/chromium.ts";
import { parseContent } from "../host/core/content/parse_content.ts";
import { fetchUrl } from "../host/core/fetch_url.ts";
import { createDevice } from "../host/device/create_device.ts";
import { serveApp } from "../host/serve_app.ts";
import { FetchUrlRequestSchema } from "../src/korvanecore/generated/kcore/fetch_pb.ts";
import { compare } from "./compare.ts";

const proxies = 10_000;
const links = Array.from(
  { length: proxies },
  (_, i) => `vless://${crypto.randomUUID()}@s${i}.example:443?security=reality&pbk=${"k".repeat(43)}#Server%20${i}`,
);

/** From a link to a stored profile, in a browser, against the core's own part of that: to download and to parse. */
export async function addSubscription() {
  if (!chromiumPath) return console.log("adding a subscription: not measured without Chromium");
  const folder = mkdtempSync(join(tmpdir(), "korvane-bench-"));
  const pageFolder = join(folder, "page");
  await build({ root: "bench/page", build: { outDir: pageFolder }, logLevel: "error" });
  // The path is ignored, so every address yields the same Base64 text. `btoa` throws on characters
  // above U+00FF; the links stay ASCII because their names are percent-encoded.
  const provider = createServer((_, response) => response.end(btoa(links.join("\n")))).listen(0, "127.0.0.1");
  await once(provider, "listening");
  const device = createDevice();
  const app = await serveApp({ device, pageFolder });
  const browser = await chromium.launch({ executablePath: chromiumPath });
  const page = await browser.newPage();
  await page.goto(app.url);
  // The page sets this global after its own set-up has ended, so the first round doesn't pay for
  // that.
  await page.waitForFunction("globalThis.addSubscription");

  let added = 0;
  // No address is used twice: over five rounds ours gets /1, /3 and so on to /9, the yardstick /2
  // to /10.
  const newLink = () => `http://127.0.0.1:${(provider.address() as AddressInfo).port}/${++added}`;
  await compare(`adding a subscription of ${proxies} proxies`, {
    ours: () => page.evaluate(`addSubscription("${newLink()}")`),
    async yardstick() {
      const { body } = await fetchUrl(create(FetchUrlRequestSchema), newLink(), new AbortController().signal);
      writeFileSync(join(folder, "profile.json"), parseContent(String(body)));
    },
  });
  console.log(`  the page was busy for ${await page.evaluate("longestTask()")} ms at most`);

  await browser.close();
  await app.close();
  await device.close();
  provider.close();
  rmSync(folder, { recursive: true });
}
