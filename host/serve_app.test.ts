import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { get } from "node:http";
import { type AddressInfo, createServer, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { encode } from "@msgpack/msgpack";
import { filter, firstValueFrom, lastValueFrom, Subject, toArray } from "rxjs";
import { afterAll, expect, it } from "vitest";
import { WebSocket } from "ws";
import { remotePlatform } from "../src/core/platform/remote_platform.ts";
import { createDevice } from "./device/create_device.ts";
import { serveApp } from "./serve_app.ts";

const pageFolder = mkdtempSync(join(tmpdir(), "korvane-page-"));
writeFileSync(join(pageFolder, "index.html"), "<!doctype html><head></head>");
const device = createDevice();
const app = await serveApp({ device, pageFolder });
afterAll(async () => {
  await app.close();
  await device.close();
  rmSync(pageFolder, { recursive: true });
});

const token = /device-token" content="([^"]+)/.exec(await (await fetch(`${app.url}/profiles`)).text())?.[1];
const socketUrl = `${app.url.replace("http", "ws")}/platform?token=${token}`;
const port = new URL(app.url).port;

it("answers its own page only", async () => {
  const status = async (headers: Record<string, string>, path = "/") => {
    const [response] = await once(get(`${app.url}${path}`, { headers }), "response");
    response.resume();
    return response.statusCode;
  };
  const connects = (url: string, headers: Record<string, string>) => {
    const socket = new WebSocket(url, { headers });
    return once(socket, "open").then(
      () => socket.terminate() ?? true,
      () => false,
    );
  };
  const own = { host: `localhost:${port}`, origin: `http://localhost:${port}` };
  expect(await status(own)).toBe(200);
  expect(await status({ host: own.host, "sec-fetch-site": "cross-site", "sec-fetch-mode": "navigate" })).toBe(200);
  expect(await connects(socketUrl, own)).toBe(true);
  expect(await connects(socketUrl.replace(/token=.*/, "token="), own)).toBe(false);
  expect(await connects(socketUrl, { host: own.host })).toBe(false);

  const foreign: Record<string, string>[] = [
    { ...own, origin: "http://127.0.0.1:1" },
    { ...own, origin: "null" },
    { host: `rebound.example:${port}`, origin: `http://rebound.example:${port}` },
    { host: own.host, "sec-fetch-site": "cross-site", "sec-fetch-mode": "no-cors" },
    { host: own.host, "sec-fetch-site": "same-site", "sec-fetch-mode": "no-cors" },
  ];
  for (const headers of foreign) {
    expect(await status(headers), JSON.stringify(headers)).toBe(403);
    expect(await status(headers, "/device"), JSON.stringify(headers)).toBe(403);
    expect(await connects(socketUrl, headers), JSON.stringify(headers)).toBe(false);
    expect(await connects(`${app.url.replace("http", "ws")}//`, headers), JSON.stringify(headers)).toBe(false);
  }
  expect(await status(own, "/..%2f..%2fetc/passwd.txt")).toBe(404);
});

it("carries the device's calls, streams and errors to the page, and ends what a closed page left", async () => {
  const socket = new WebSocket(socketUrl, { headers: { origin: app.url } });
  await once(socket, "open");
  const platform = remotePlatform(socket as unknown as globalThis.WebSocket);

  const { baseDir } = await platform.files.directories();
  const content = new Uint8Array([0, 255]);
  await platform.files.write(`${baseDir}/a`, content);
  expect(await platform.files.read(`${baseDir}/a`, undefined)).toEqual(content);
  await expect(platform.files.read("/etc/passwd")).rejects.toMatchObject({
    name: "PlatformError",
    code: "outside_app",
  });
  await expect(lastValueFrom(platform.network.request({ url: "http://127.0.0.1:1" }))).rejects.toMatchObject({
    code: "refused",
  });

  const connected = new Subject<Socket>();
  const echo = createServer((connection) => connected.next(connection.pipe(connection) as Socket)).listen(
    0,
    "127.0.0.1",
  );
  await once(echo, "listening");
  const remote = { host: "127.0.0.1", port: (echo.address() as AddressInfo).port };
  const outgoing = new Subject<Uint8Array>();
  const received = lastValueFrom(
    platform.network.tcp(remote, outgoing).pipe(
      filter((event) => event.kind === "data"),
      toArray(),
    ),
  );
  outgoing.next(content);
  outgoing.complete();
  expect(await received).toEqual([{ kind: "data", bytes: content }]);

  const connect = async () => {
    const accepted = firstValueFrom(connected);
    const own = new Subject<unknown>();
    const subscription = platform.network.tcp(remote, new Subject()).subscribe(own);
    return { connection: await accepted, ended: lastValueFrom(own), subscription };
  };
  const left = await connect();
  left.subscription.unsubscribe();
  await once(left.connection, "close");

  const { connection, ended: cut } = await connect();
  socket.close();
  const gone = { code: "disconnected" };
  await expect(cut).rejects.toMatchObject(gone);
  await expect(platform.device.info()).rejects.toMatchObject(gone);
  await expect(lastValueFrom(platform.device.battery())).rejects.toMatchObject(gone);
  await once(connection, "close");
  echo.close();
});

const request = (m: string, ...a: unknown[]) => encode({ t: "q", i: m === "call" ? "1" : undefined, m, a });
const tcp = ["network", "tcp", [{ host: "127.0.0.1", port: Number(port) }]];

// An error that would end the device is an unhandled one here, and fails the run.
it.each([
  ["bytes that aren't MessagePack", [new Uint8Array([0xc1])], "closed"],
  ["a text", ["{}"], "closed"],
  ["nil", [encode(null)], "closed"],
  ["a call of a stream's method", [request("call", "device", "battery", [])], "is not a call"],
  ["a stream of a call's method", [request("subscribe", 1, "files", "read", [], false)], "is not a stream"],
  ["a number for a socket to send", [request("subscribe", 1, ...tcp, true), request("feed", 1, ["next", 1])], "bytes"],
])("survives %s", async (_, frames, outcome) => {
  const socket = new WebSocket(socketUrl, { headers: { origin: app.url } });
  await once(socket, "open");
  let heard = "";
  socket.on("message", (frame) => {
    heard += frame; // an error's message stands in it as text
  });
  socket.on("close", () => {
    heard += "closed";
  });
  for (const frame of frames) socket.send(frame);
  await expect.poll(() => heard).toContain(outcome);
  socket.close();
});
