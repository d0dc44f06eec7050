import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { setTimeout as wait } from "node:timers/promises";
import { create } from "@bufbuild/protobuf";
import { of } from "rxjs";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { FetchUrlError, FetchUrlResponseSchema } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { SubscriptionDownloader, subscriptionDownloaderProvider } from "./subscription_downloader.ts";
import { SubscriptionPreferences } from "./subscription_preferences.ts";

const device = createDevice();

let asked: IncomingMessage[];
let open: number;
let mostOpen: number;
let answer: (path: string, response: ServerResponse) => void | Promise<void>;
const server = createServer(async (request, response) => {
  asked.push(request);
  mostOpen = Math.max(mostOpen, ++open);
  response.on("close", () => open--);
  await answer(request.url ?? "", response);
}).listen(0, "127.0.0.1");
const origin = () => `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

const app = await startForTest(device.connect());
await app.read(korvaneCoreServiceProvider).setup();
const downloader = app.read(subscriptionDownloaderProvider);
beforeEach(() => {
  asked = [];
  open = mostOpen = 0;
});
afterEach(() => {
  vi.useRealTimers();
});
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

const expandLinks = async (content: string, cancel?: AbortSignal) =>
  decodeTextBytes((await downloader.expandLinks(new TextEncoder().encode(content), cancel)).content);

const canceled = { name: "ProfileFailure.cancelByUser", message: expect.stringContaining("canceled by user") };

test("subscriptions inside another take the places of their links, four at once", async () => {
  answer = async (path, response) => {
    await wait(30 + Math.random() * 30);
    response.writeHead(path === "/3" ? 404 : 200).end(` vless://${path}\n`);
  };
  const links = Array.from({ length: 9 }, (_, i) => `${origin()}/${i + 1}`);
  const expanded = await expandLinks(["#Work", ...links, `${origin()}/`, `${origin()}#A`, ""].join("\r\n"));
  const contents = links.map((_, i) => (i === 2 ? "" : `vless:///${i + 1}`));
  expect(expanded.split("\r\n")).toEqual(["#Work", ...contents, `${origin()}/`, `${origin()}#A`, ""]);
  expect(mostOpen).toBeLessThanOrEqual(4);
  expect(await expandLinks(`\ufeff\n ${origin()}/1`)).toBe("vless:///1");
});

test("a cancel ends every download", async () => {
  const cancel = new AbortController();
  answer = () => {
    if (asked.length === 4) cancel.abort();
  };
  const links = Array.from({ length: 9 }, (_, i) => `${origin()}/${i}`);
  await expect(expandLinks(links.join("\n"), cancel.signal)).rejects.toMatchObject(canceled);
  await expect.poll(() => open).toBe(0);
  expect(asked).toHaveLength(4);
});

test("a subscription can neither fill the memory with others nor take for ever to download them", async () => {
  const links = Array.from({ length: 99 }, (_, i) => `${origin()}/${i}`).join("\n");
  const response = create(FetchUrlResponseSchema, { statusCode: 200, body: new Uint8Array(2 ** 24).fill(65) });
  const fetchMuch = vi.fn(async () => response);
  const much = new SubscriptionDownloader(fetchMuch, of(true)).expandLinks(new TextEncoder().encode(links));
  await expect(much).rejects.toMatchObject({ problem: "tooLarge" });
  expect(fetchMuch.mock.calls.length).toBeLessThan(10);

  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  answer = (path, response) => {
    if (path === "/0") response.end("vless://a");
    else if (asked.length === 5) vi.advanceTimersByTime(300_000);
  };
  await expect(expandLinks(links)).rejects.toMatchObject({ problem: "timeout" });
  expect(asked).toHaveLength(5);
});

test("the time for which the app is put aside doesn't count", async () => {
  answer = (_, response) => void response.end("vless://a");
  const core = app.read(korvaneCoreServiceProvider);
  await core.closeFront();
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const expanded = expandLinks(`${origin()}/1`);
  vi.advanceTimersByTime(600_000);
  vi.useRealTimers();
  await core.setup();
  expect(await expanded).toBe("vless://a");
});

test("a failed download is tried again only when that may help, and not after a cancel", async () => {
  const onRetry = vi.fn();
  answer = (_, response) => void response.writeHead(404).end();
  await expect(downloader.download(`${origin()}/s`, { onRetry })).rejects.toMatchObject({
    problem: "notFound",
    statusCode: 404,
    detail: "core: HTTP 404",
  });
  expect(onRetry).not.toHaveBeenCalled();

  const cancel = new AbortController();
  onRetry.mockImplementation(() => void setTimeout(() => cancel.abort()));
  answer = (_, response) => void response.writeHead(500).end();
  const download = downloader.download(`${origin()}/s`, { onRetry, cancel: cancel.signal });
  await expect(download).rejects.toMatchObject(canceled);
  expect(onRetry).toHaveBeenCalledOnce();
  expect(asked).toHaveLength(2);
});

test.each([
  ["dns", [{ name: "wlan0", addresses: ["192.0.2.1"] }]],
  ["noInternet", []],
])("a server that can't be found is a problem of %s with the networks %j", async (problem, networks) => {
  const response = create(FetchUrlResponseSchema, { error: FetchUrlError.DNS });
  vi.spyOn(app.read(korvaneCoreServiceProvider), "fetchUrl").mockResolvedValueOnce(response);
  vi.spyOn(app.read(platformProvider).device, "networkInterfaces").mockResolvedValueOnce(networks);
  const cancel = new AbortController();
  const onRetry = vi.fn(() => void setTimeout(() => cancel.abort()));
  await expect(downloader.download(origin(), { onRetry, cancel: cancel.signal })).rejects.toMatchObject(canceled);
  expect(onRetry).toHaveBeenCalledWith(expect.objectContaining({ problem }), 2, 2);
});

test("servers tell the device apart only as far as the user wants", async () => {
  answer = (_, response) => void response.end("vless://a");
  const port = new URL(origin()).port;
  const idsSent = async () => {
    asked = [];
    for (const host of ["127.0.0.1", "localhost", "LOCALHOST"]) await downloader.download(`http://${host}:${port}/s`);
    return asked.map(({ headers }) => headers["x-hwid"]);
  };
  const hwid = app.read(SubscriptionPreferences.hwid);
  const [first, second, third] = await idsSent();
  expect(new Set([hwid, first, second]).size).toBe(3);
  expect(third).toBe(second);
  await app.read(SubscriptionPreferences.uniqueHwid.notifier).update(false);
  expect(await idsSent()).toEqual([hwid, hwid, hwid]);
  await app.read(SubscriptionPreferences.sendHwid.notifier).update(false);
  expect(await idsSent()).toEqual([undefined, undefined, undefined]);
});
