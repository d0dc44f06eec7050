/*
 * Runs the phone import end to end over HTTP on the loopback address. Before each test a fresh TV
 * container starts with a stubbed LAN address, a listener brings the server up, and `url` takes
 * the address it serves. The tests then play the phone, through `sendLinkToTv` or with raw
 * requests that it would never make, and compare the status with the entries and the lock in the
 * provider's state. `device` outlives the single tests and is closed after the last one.
 */
import { request } from "node:http";
import { map } from "rxjs";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import type { HttpServer, ServerEvent } from "../../../core/platform/http_server.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { lanAddressProvider } from "../../common/data/lan_address.ts";
import { NoLocalNetwork } from "../../common/data/serve_on_lan.ts";
import { phoneImportProvider } from "./phone_import.ts";
import { sendLinkToTv } from "./send_link_to_tv.ts";

const device = createDevice();
/**
 * The default platform is evaluated per call, so each TV gets its own connection to the shared
 * device.
 */
const startTv = (address: string | null, platform = device.connect()) =>
  startForTest(platform, [stub(lanAddressProvider, () => address)]);
let tv: ProviderContainer;
let url: string;
let end: () => void;
beforeEach(async () => {
  tv = await startTv("127.0.0.1");
  // Has to come before the read: with a `disposeDelay` of 0 the provider lives only as long as
  // somebody listens. Calling `end` is thus how a test takes the server down.
  end = tv.listen(phoneImportProvider, () => {});
  url = (await tv.read(phoneImportProvider.future)).url;
});
afterAll(() => device.close());

const state = () => tv.read(phoneImportProvider).value;
const send = (link: string, code = url) => sendLinkToTv(tv, code, link);
/**
 * Skips the client's checks and encoding. Without `redirect: "manual"` fetch would follow the 303
 * and report the status of the page behind it.
 */
const post = async (body: BodyInit, type = "application/x-www-form-urlencoded") =>
  (await fetch(url, { method: "POST", body, headers: { "content-type": type }, redirect: "manual" })).status;

test("a phone's links wait on the TV until the user has decided about each", async () => {
  // Holds what form encoding treats specially, such as `+`, `%`, `&`, `=` and a line break, so a
  // slip in encoding or decoding would change it. Two lines still make one entry.
  const link = "vless://id@a.example?x=ü+%2F&y#Name\nss://b";
  expect(await send(` ${link} `)).toBe("sent");
  expect(await send(link, url.slice("http://".length))).toBe("sent");
  const [first, second] = state()?.entries ?? [];
  expect(state()?.entries).toEqual([
    { link, remoteAddress: "127.0.0.1" },
    { link, remoteAddress: "127.0.0.1" },
  ]);
  // Both entries are equal in content, yet only the one passed in may go, since `handled` compares
  // by identity.
  if (first) tv.read(phoneImportProvider.notifier).handled(first);
  expect(state()?.entries[0]).toBe(second);

  // One entry is left, so 19 more fill the 20 places and the next gets 429. Deciding about one
  // frees a place again.
  for (let i = 1; i < 20; i++) expect(await send(link)).toBe("sent");
  expect(await send(link)).toBe("busy");
  if (second) tv.read(phoneImportProvider.notifier).handled(second);
  expect(await send(link)).toBe("sent");

  end();
  expect(await send(link)).toBe("unreachable");
});

test("only a form with a link of bearable length is taken", async () => {
  expect(await post("link=a", "application/json")).toBe(415);
  // A lone FF byte is not UTF-8, so `decodeURIComponent` throws. A broken escape in another field
  // spoils the whole form just the same.
  expect(await post("link=%FF")).toBe(400);
  expect(await post("link=a&other=%")).toBe(400);
  // The plus stands for a space, which trimming removes, so this counts as an empty link.
  expect(await post("other=a&link=+")).toBe(400);
  // One byte over the limit for a link, but the body is still below the 196,608 bytes that are
  // read. The next one exceeds even those.
  expect(await post(`link=${"a".repeat(65_537)}`)).toBe(413);
  expect(await post(`link=${"a".repeat(200_000)}`)).toBe(413);
  vi.spyOn(tv.read(platformProvider).httpServer, "readBody").mockRejectedValueOnce(new Error("cut off"));
  expect(await post("link=a")).toBe(400);
  expect(state()?.entries).toEqual([]);
  // A field without `=` does no harm, the name is decoded before it is compared, and exactly
  // 65,536 bytes still pass.
  expect(await post(`other&lin%6B=${"a".repeat(65_536)}`)).toBe(303);
  expect((await fetch(url, { method: "PUT" })).headers.get("allow")).toBe("GET, POST");
});

test("who doesn't know the whole address finds nothing, and has ten tries", async () => {
  const { port, pathname, host } = new URL(url);
  // No digit equals 9 minus itself, so this path has the right form but differs in every place.
  const wrong = pathname.replace(/\d/g, (digit) => String(9 - Number(digit)));
  // Uses Node's `request` because fetch doesn't let a caller choose the Host header.
  const get = (path: string, host: string) =>
    new Promise<number | undefined>((resolve, reject) => {
      request({ port, path, headers: { host }, agent: false }, (answer) => resolve(answer.resume().statusCode))
        .on("error", reject)
        .end();
    });
  expect(await get(`${pathname}?sent`, host.toUpperCase())).toBe(200);
  // Browsers ask for these icons unbidden. Ten such requests would lock the server if they counted
  // as misses.
  for (let i = 0; i < 5; i++) expect(await get("/favicon.ico", host)).toBe(404);
  for (let i = 0; i < 5; i++) expect(await get("/apple-touch-icon-120x120-precomposed.png", host)).toBe(404);
  // These three and the six wrong paths make nine misses, which leaves it open; the request for
  // `/` is the tenth and locks it.
  expect(await get(pathname, `evil.example:${port}`)).toBe(404);
  expect(await get(pathname, "127.0.0.1")).toBe(404);
  expect(await get(`${pathname}/`, host)).toBe(404);
  for (let i = 0; i < 6; i++) expect(await get(wrong, host)).toBe(404);
  expect(state()?.isLocked).toBe(false);
  expect(await get("/", host)).toBe(404);
  expect(state()?.isLocked).toBe(true);
  expect(await send("a:b")).toBe("expired");
});

test("from the internet even the right address leads nowhere, and nobody can lock it", async () => {
  const platform = device.connect();
  // Makes each request look as if it came from a public address; other server events pass
  // unchanged.
  const fromOutside = (event: ServerEvent) =>
    event.kind === "request" ? { ...event, remote: { ...event.remote, host: "203.0.113.7" } } : event;
  const serve: HttpServer["serve"] = (local) => platform.httpServer.serve(local).pipe(map(fromOutside));
  const tv = await startTv("127.0.0.1", { ...platform, httpServer: { ...platform.httpServer, serve } });
  tv.listen(phoneImportProvider, () => {});
  const { url } = await tv.read(phoneImportProvider.future);
  // The right address first, then ten wrong ones: enough to lock the server if requests from
  // outside were counted.
  for (const path of ["", ..."0123456789"]) expect((await fetch(url + path)).status).toBe(404);
  expect(tv.read(phoneImportProvider).value?.isLocked).toBe(false);
});

test("nothing is sent to what is no TV's address", async () => {
  const { host, port, pathname } = new URL(url);
  const codes = [
    url.replace("http", "https"),
    `${url}/`,
    `${url}?sent`,
    `${url}#a`,
    `${url}0`,
    url.slice(0, -1),
    `http://a@${host}${pathname}`,
    `localhost:${port}${pathname}`,
    `127.1:${port}${pathname}`,
    `8.8.8.8:${port}${pathname}`,
    `127.0.0.1${pathname}`,
    `127.0.0.1:99999${pathname}`,
    "",
  ];
  for (const code of codes) expect(await send("a:b", code), code).toBe("notTvCode");
  expect(state()?.entries).toEqual([]);
});

test("without an address on a local network there is no server", async () => {
  // A public address is refused just like having none.
  for (const address of [null, "203.0.113.7"]) {
    const { future } = phoneImportProvider;
    await expect((await startTv(address)).read(future)).rejects.toBeInstanceOf(NoLocalNetwork);
  }
});
