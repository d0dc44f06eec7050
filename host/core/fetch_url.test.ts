import { once } from "node:events";
import { createServer, type IncomingMessage, type RequestListener } from "node:http";
import { createServer as createTlsServer } from "node:https";
import type { AddressInfo, Server } from "node:net";
import { gzipSync } from "node:zlib";
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { afterEach, expect, test, vi } from "vitest";
import { FetchUrlError, FetchUrlRequestSchema } from "../../src/korvanecore/generated/kcore/fetch_pb.ts";
import { fetchUrl } from "./fetch_url.ts";
import { makeServerCertificate } from "./server_certificate.ts";

const servers: Server[] = [];
afterEach(async () => {
  for (const server of servers.splice(0)) await new Promise((resolve) => server.close(resolve));
});

async function serve(server: Server) {
  servers.push(server);
  await once(server.listen(0, "127.0.0.1"), "listening");
  return (server.address() as AddressInfo).port;
}

const answer = (listener: RequestListener) => serve(createServer(listener));

function fetch(url: string, request: MessageInitShape<typeof FetchUrlRequestSchema> = {}, signal?: AbortSignal) {
  return fetchUrl(create(FetchUrlRequestSchema, request), url, signal ?? new AbortController().signal);
}

test("an answer of any status comes whole: repeated headers apart, the body unpacked", async () => {
  const port = await answer((_, response) => {
    response
      .writeHead(404, { "X-Note": ["a", Buffer.from("خانه").toString("latin1")], "Content-Encoding": "gzip" })
      .end(gzipSync("سلام"));
  });
  const { statusCode, headers, body, error } = await fetch(`http://127.0.0.1:${port}/`);
  expect({ statusCode, error, text: String(body) }).toEqual({ statusCode: 404, error: undefined, text: "سلام" });
  expect(headers).toEqual(
    expect.arrayContaining([
      { name: "x-note", value: "a" },
      { name: "x-note", value: "خانه" },
    ]),
  );
});

test("a redirect keeps the password and the device's id within the host", async () => {
  const asked: IncomingMessage[] = [];
  const targets = ["/again", "http://localhost:PORT/other", "/end"];
  const port = await answer((request, response) => {
    asked.push(request);
    const target = targets.shift()?.replace("PORT", String(port));
    if (target) response.writeHead(302, { location: target });
    response.end();
  });
  const headers = [{ name: "X-Hwid", value: "device" }];
  await fetch(`http://me%40home:p%3Aw@127.0.0.1:${port}/`, { headers });
  const authorization = `Basic ${Buffer.from("me@home:p:w").toString("base64")}`;
  expect(asked.map(({ url, headers }) => [url, headers.authorization, headers["x-hwid"]])).toEqual([
    ["/", authorization, "device"],
    ["/again", authorization, "device"],
    ["/other", undefined, undefined],
    ["/end", undefined, undefined],
  ]);
});

test("a failed download has its kind and never tells the address", async () => {
  const hangingUp = await answer((request) => request.socket.destroy());
  const silent = await answer(() => {});
  const endless = await answer((_, response) => response.writeHead(302, { location: "/" }).end());
  const large = await answer((_, response) => response.end(Buffer.alloc(32 * 1024 * 1024 + 1)));
  const gzip = { "content-encoding": "gzip" };
  const bomb = gzipSync(Buffer.alloc(40 * 1024 * 1024));
  const packed = await answer((_, response) => response.writeHead(200, gzip).end(bomb));
  const cutShort = await answer((request, response) => {
    response.writeHead(200, gzip).write(bomb.subarray(0, 100), () => request.socket.destroy());
  });
  const { certificate, key } = await makeServerCertificate();
  const unknown = await serve(createTlsServer({ cert: certificate, key }));
  const cases: [url: string, error: FetchUrlError][] = [
    [`http://127.0.0.1:${silent}/`, FetchUrlError.TIMEOUT],
    [`http://${"secret".repeat(11)}/`, FetchUrlError.DNS], // too long to be asked for
    ["http://127.0.0.1:1/", FetchUrlError.REFUSED],
    [`http://127.0.0.1:${hangingUp}/`, FetchUrlError.RESET],
    [`https://127.0.0.1:${silent}/`, FetchUrlError.TLS],
    [`https://127.0.0.1:${unknown}/`, FetchUrlError.CERTIFICATE],
    [`http://127.0.0.1:${large}/`, FetchUrlError.TOO_LARGE],
    [`http://127.0.0.1:${packed}/`, FetchUrlError.TOO_LARGE],
    [`http://127.0.0.1:${cutShort}/`, FetchUrlError.RESET],
    [`http://127.0.0.1:${endless}/`, FetchUrlError.OTHER],
    ["file:///etc/passwd", FetchUrlError.OTHER],
  ];
  const failures = await Promise.all(
    cases.map(([url, error]) => fetch(url, { timeoutMs: error === FetchUrlError.TIMEOUT ? 100 : 10_000 })),
  );
  expect(failures.map(({ error }) => error)).toEqual(cases.map(([, error]) => error));
  for (const { errorDetail } of failures) expect(errorDetail).not.toMatch(/^$|127\.0|secret|passwd/);
});

test("a cancelled download ends its request", async () => {
  const closed = vi.fn();
  const cancel = new AbortController();
  const port = await answer((request) => {
    request.socket.on("close", closed);
    cancel.abort();
  });
  await expect(fetch(`http://127.0.0.1:${port}/`, {}, cancel.signal)).rejects.toThrow();
  await expect.poll(() => closed).toHaveBeenCalled();
});
