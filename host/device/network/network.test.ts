import { once } from "node:events";
import { createServer } from "node:http";
import * as http2 from "node:http2";
import { type AddressInfo, createServer as createTcpServer, type Server } from "node:net";
import { Server as ProxyServer } from "proxy-chain";
import { filter, firstValueFrom, lastValueFrom, of, Subject, tap, toArray } from "rxjs";
import { afterAll, beforeEach, describe, expect, it } from "vitest";
import type { HttpEvent, HttpRequest } from "../../../src/core/platform/network.ts";
import { makeServerCertificate } from "../../core/server_certificate.ts";
import { createNetwork } from "./create_network.ts";
import { Http2Client } from "./http2.ts";

const http2Client = new Http2Client();
const network = createNetwork(http2Client);
const closing: (() => unknown)[] = [() => http2Client.close()];
afterAll(() => Promise.all(closing.map((close) => close())));

const bytes = (text: string) => new TextEncoder().encode(text);
const text = (content: Uint8Array) => new TextDecoder().decode(content);

async function listen(server: Server | http2.Http2SecureServer) {
  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  closing.push(() => server.close());
  return (server.address() as AddressInfo).port;
}

/** The answer's status and text. */
async function fetchText(request: HttpRequest, body?: string) {
  const events = await lastValueFrom(
    network.request(request, body === undefined ? undefined : of(bytes(body))).pipe(toArray()),
  );
  const head = events.find((event) => event.kind === "head");
  return { ...head, text: events.map((event) => (event.kind === "data" ? text(event.bytes) : "")).join("") };
}

describe("requests over HTTP/1.1", async () => {
  const port = await listen(
    createServer((request, response) => {
      const target = new URL(request.url ?? "", "http://x").searchParams.get("to");
      if (target) response.writeHead(302, { location: target }).end();
      else if (request.url === "/silent") response.write("first");
      else request.pipe(response.setHeader("seen", request.headers.authorization ?? "nothing"));
    }),
  );
  const here = `http://127.0.0.1:${port}`;
  const headers = [["Authorization", "Basic secret"]] as const;

  it("follow redirects and leave authorization behind at another host", async () => {
    const seen = async (request: HttpRequest) =>
      new Map((await fetchText({ headers, ...request })).headers).get("seen");
    expect(await seen({ url: `${here}/?to=/next` })).toBe("Basic secret");
    expect(await seen({ url: `${here}/?to=http://localhost:${port}/next` })).toBe("nothing");
    expect(await fetchText({ url: `${here}/?to=/next`, keepRedirect: true })).toMatchObject({ status: 302 });
    await expect(fetchText({ url: `${here}/?to=${encodeURIComponent("?to=?to=x")}` })).resolves.toMatchObject({
      status: 200,
    });
  });

  it("go through the local proxy when asked, with its password", async () => {
    const proxy = new ProxyServer({
      port: 0,
      host: "127.0.0.1",
      prepareRequestFunction: ({ username, password }) => ({
        requestAuthentication: username !== "korvane" || password !== "p:w",
      }),
    });
    await proxy.listen();
    closing.push(() => proxy.close(true));
    const way = { port: proxy.port, user: "korvane" };
    expect(await fetchText({ url: here, method: "POST", proxy: { ...way, password: "p:w" } }, "hello")).toMatchObject({
      text: "hello",
    });
    await expect(fetchText({ url: here, proxy: { ...way, password: "x" } })).rejects.toMatchObject({
      code: "unreachable",
    });
  });

  it("tell why they failed", async () => {
    const closed = createTcpServer();
    const closedPort = await listen(closed);
    closed.close();
    const resetting = await listen(createTcpServer((socket) => socket.resetAndDestroy()));
    const cases: [string, HttpRequest][] = [
      ["refused", { url: `http://127.0.0.1:${closedPort}` }],
      ["dns", { url: "http://nowhere.invalid" }],
      ["reset", { url: `http://127.0.0.1:${resetting}` }],
      ["tls", { url: `https://127.0.0.1:${port}` }],
      ["timeout", { url: `${here}/silent`, receiveTimeout: 50 }],
      ["other", { url: "no address" }],
    ];
    for (const [code, request] of cases) await expect(fetchText(request), code).rejects.toMatchObject({ code });
  });
});

describe("requests over HTTP/2", async () => {
  const [server, client, stranger] = await Promise.all([
    makeServerCertificate(),
    makeServerCertificate(),
    makeServerCertificate(),
  ]);
  const sessions = new Set<http2.Http2Session | undefined>();
  const streams = new Subject<http2.ServerHttp2Stream>();
  const secure = http2.createSecureServer({
    cert: server.certificate,
    key: server.key,
    ca: client.certificate,
    requestCert: true,
    rejectUnauthorized: true,
  });
  secure.on("stream", (stream) => {
    stream.on("error", () => {});
    stream.respond({ ":status": 200 }, { waitForTrailers: true });
    stream.on("wantTrailers", () => stream.sendTrailers({ "grpc-status": "0" }));
    stream.pipe(stream);
    sessions.add(stream.session);
    streams.next(stream);
  });
  const url = `https://127.0.0.1:${await listen(secure)}/`;
  const tls = { certificate: client.certificate, key: client.key, trust: server.certificate };
  const request: HttpRequest = { url, version: "2", method: "POST", tls };
  beforeEach(() => sessions.clear());

  it("carry frames both ways as they come, then the trailers", async () => {
    const upload = new Subject<Uint8Array>();
    const events = network.request(request, upload).pipe(
      tap((event) => {
        if (event.kind === "data" && text(event.bytes) === "one") upload.next(bytes("two"));
        if (event.kind === "data" && text(event.bytes) === "two") upload.complete();
      }),
      toArray(),
    );
    const received = lastValueFrom(events);
    upload.next(bytes("one"));
    expect(await received).toEqual([
      expect.objectContaining({ kind: "head", status: 200 }),
      { kind: "data", bytes: bytes("one") },
      { kind: "data", bytes: bytes("two") },
      { kind: "end", trailers: [["grpc-status", "0"]] },
    ]);
  });

  it("reach the server with their cancel, and share one connection", async () => {
    const started = firstValueFrom(streams);
    const call = network.request(request, new Subject()).subscribe();
    const stream = await started;
    const closed = once(stream, "close");
    call.unsubscribe();
    await closed;
    expect(stream.rstCode).toBe(http2.constants.NGHTTP2_CANCEL);
    await fetchText(request, "");
    expect(sessions.size).toBe(1);
  });

  it("can be many: a server turns away clients that seem to give up on their requests", async () => {
    for (let i = 0; i < 1200; i++) await fetchText(request, "");
    expect(sessions.size).toBe(1);
  });

  it("fail when the server dies in the middle, and work again afterwards", async () => {
    const upload = new Subject<Uint8Array>();
    const dying = lastValueFrom(
      network.request(request, upload).pipe(
        filter((event: HttpEvent) => event.kind === "data"),
        tap(() => {
          for (const session of sessions) session?.destroy();
        }),
      ),
    );
    upload.next(bytes("one"));
    await expect(dying).rejects.toMatchObject({ code: "reset" });
    expect(await fetchText(request, "again")).toMatchObject({ text: "again" });
  });

  it("are refused on both sides when a certificate is not the expected one", async () => {
    await expect(fetchText({ ...request, tls: { ...tls, trust: stranger.certificate } })).rejects.toMatchObject({
      code: "certificate",
    });
    const asStranger = { certificate: stranger.certificate, key: stranger.key, trust: server.certificate };
    await expect(fetchText({ ...request, tls: asStranger })).rejects.toMatchObject({ code: "reset" });
  });
});

it("carries TCP both ways, from before the connection stands until each side has ended", async () => {
  const port = await listen(
    createTcpServer({ allowHalfOpen: true }, (socket) => {
      const parts: Buffer[] = [];
      socket.on("data", (part) => parts.push(part)).on("end", () => socket.end(Buffer.concat(parts)));
    }),
  );
  const events = await lastValueFrom(
    network.tcp({ host: "127.0.0.1", port }, of(bytes("a"), bytes("b"))).pipe(toArray()),
  );
  expect(events).toMatchObject([{ kind: "open" }, { kind: "data", bytes: bytes("ab") }]);
});

it("carries datagrams both ways; one that can't be sent harms no other", async () => {
  const open = <T extends { kind: string }>(event: T): event is T & { kind: "open" } => event.kind === "open";
  const replies = new Subject<{ remote: { host: string; port: number }; bytes: Uint8Array }>();
  const echo = network.udp({ host: "127.0.0.1" }, replies);
  const port = await new Promise<number>((resolve) => {
    const subscription = echo.subscribe((event) =>
      open(event) ? resolve(event.local.port) : replies.next(event as never),
    );
    closing.push(() => subscription.unsubscribe());
  });
  const outgoing = of(
    { remote: { host: "nowhere.invalid", port }, bytes: bytes("no such name") },
    { remote: { host: "127.0.0.1", port: 0 }, bytes: bytes("no such port") },
    { remote: { host: "127.0.0.1", port }, bytes: bytes("hello") },
  );
  const reply = await firstValueFrom(network.udp({}, outgoing).pipe(filter((event) => event.kind === "data")));
  expect(reply).toMatchObject({ remote: { port }, bytes: bytes("hello") });
});
