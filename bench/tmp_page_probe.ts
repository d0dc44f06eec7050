/*
 * Profiles how the page built from bench/page adds subscriptions of 10,000 links, served as plain
 * text and as Base64. The page logs the time and long tasks for each address, while the browser's
 * profiler samples the whole run. The samples are then summed into a list of the 25 functions with
 * the most time of their own.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { build } from "vite";
import { chromium } from "playwright-core";
import { chromiumPath } from "../e2e/chromium.ts";
import { createDevice } from "../host/device/create_device.ts";
import { serveApp } from "../host/serve_app.ts";

const link = (i: number) =>
  `vless://0123abcd-4567-89ab-cdef-0123456789ab@s${i}.example.com:443?security=reality&sni=www.example.com&fp=chrome&pbk=${"k".repeat(43)}&sid=ab&type=tcp&flow=xtls-rprx-vision#Server%20${i}%20%F0%9F%87%A9%F0%9F%87%AA`;
const text = Array.from({ length: 10000 }, (_, i) => link(i)).join("\n");
const bodies: Record<string, string> = { "/text": text, "/b64": btoa(text) };
/**
 * The query is dropped from the lookup, so /text?1 and /text?2 are different addresses with one
 * body.
 */
const server = createServer((q, r) => r.end(bodies[new URL(q.url ?? "", "http://a").pathname])).listen(0, "127.0.0.1");
const device = createDevice();
const folder = "/tmp/bench_page";
// The folder lies outside Vite's root, where Vite doesn't empty it unless told to.
await build({ root: "bench/page", build: { outDir: folder, emptyOutDir: true, minify: false, sourcemap: false }, logLevel: "error" });
const app = await serveApp({ device, pageFolder: folder });
const browser = await chromium.launch({ executablePath: chromiumPath });
console.log(browser.version());
const page = await browser.newPage();
page.on("console", (m) => console.log(m.text()));
page.on("pageerror", (m) => console.log(m));
// Stands in for a helper that the loader may add to functions sent to the page.
await page.addInitScript("globalThis.__name = (f) => f");
await page.goto(`${app.url}/`);
await page.waitForTimeout(3000);
const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
const client = await page.context().newCDPSession(page);
/**
 * The 300 ms pause lets late observer entries arrive and isn't part of the time. An entry 80@1200
 * is a task of 80 ms that began 1,200 ms into the page's life.
 */
const run = (urls: string[]) =>
  page.evaluate(`(async (urls) => {
    const tasks = [];
    new PerformanceObserver((l) => l.getEntries().forEach((e) => tasks.push(e.duration+"@"+Math.round(e.startTime)))).observe({ entryTypes: ["longtask"] });
    for (const url of urls) {
      tasks.length = 0;
      const start = performance.now();
      await addSubscription(url);
      const end = performance.now();
      await new Promise((r) => setTimeout(r, 300));
      console.log(url, Math.round(start), Math.round(end - start), "ms; long tasks", tasks.join(" "));
    }
  })(${JSON.stringify(urls)})`);
await client.send("Profiler.enable");
// In microseconds, so two samples a millisecond; it has to be set before the profiler starts.
await client.send("Profiler.setSamplingInterval", { interval: 500 });
const urls = ["/text?1", "/text?2", "/text?3", "/b64?1", "/b64?2", "/b64?2"].map((p) => origin + p);
await client.send("Profiler.start");
await run(urls);
const { profile } = await client.send("Profiler.stop");
const self = new Map<string, number>();
const byId = new Map(profile.nodes.map((n) => [n.id, n]));
profile.samples?.forEach((id, i) => {
  const n = byId.get(id)!.callFrame;
  const key = `${n.functionName} ${n.url.split("/").slice(-2).join("/")}:${n.lineNumber}`;
  // A sample names the function on top of the stack, so time in callees goes to them. Nodes of one
  // function under different callers share a key, and three deltas of 500 µs add 1.5 ms.
  self.set(key, (self.get(key) ?? 0) + (profile.timeDeltas?.[i] ?? 0) / 1000);
});
console.log([...self].sort((a, b) => b[1] - a[1]).slice(0, 25).map(([k, v]) => `${v.toFixed(0)} ms ${k}`).join("\n"));
await browser.close();
await app.close();
await device.close();
server.close();
