import { once } from "node:events";
import { createServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, afterEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { DioHttpClient } from "./dio_http_client.ts";

const device = createDevice();
const { network } = device.connect();
const servers: ReturnType<typeof createServer>[] = [];
afterAll(() => Promise.all([device.close(), ...servers.map((server) => server.close())]));
afterEach(() => {
  vi.useRealTimers();
});

async function serve(listener?: RequestListener) {
  const server = createServer(listener).listen(0, "127.0.0.1");
  servers.push(server);
  await once(server, "listening");
  return { server, port: (server.address() as AddressInfo).port };
}

const client = new DioHttpClient(network, "Korvane/1");

test("sends who asks, and the address's user in a header", async () => {
  const { port } = await serve(({ headers }, response) => {
    response.end(JSON.stringify([headers["user-agent"], headers.authorization]));
  });
  const [userAgent, authorization] = JSON.parse(await client.get(`http://a%40b:p%3Aw%C3%A9@127.0.0.1:${port}/`));
  expect(userAgent).toBe("Korvane/1");
  expect(Buffer.from(authorization.slice("Basic ".length), "base64").toString()).toBe("a@b:p:wé");
});

test("goes direct where the proxy doesn't reach, unless it must not", async () => {
  // Like a proxy without IPv6 that is asked for an address of that kind.
  const proxy = await serve();
  const asked: (string | undefined)[] = [];
  proxy.server.on("connect", ({ headers }, socket) => {
    asked.push(headers["proxy-authorization"]);
    socket.end("HTTP/1.1 502 Bad Gateway\r\n\r\n");
  });
  const target = await serve((_, response) => response.end("direct"));
  const url = `http://127.0.0.1:${target.port}/`;

  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  client.setProxyPort(proxy.port);
  client.proxySecret = "s";
  await expect(client.get(url)).resolves.toBe("direct");
  expect(asked).toEqual([`Basic ${btoa("korvane:s")}`]);
  await expect(client.get(url, { directOnly: true })).resolves.toBe("direct");
  expect(asked).toHaveLength(1);

  const refused = expect(client.get(url, { proxyOnly: true })).rejects.toMatchObject({ kind: "connectionError" });
  for (const attempts of [2, 3, 4]) {
    await expect.poll(() => asked).toHaveLength(attempts);
    await expect.poll(() => vi.getTimerCount()).toBe(attempts < 4 ? 1 : 0);
    vi.advanceTimersByTime(2000);
  }
  await refused;

  proxy.server.close();
  await expect(client.get(url, { proxyOnly: true })).resolves.toBe("direct");
  const end = new AbortController();
  const kept = expect(client.get(url, { proxyOnly: "evenClosed", signal: end.signal })).rejects.toThrow("cancelled");
  await expect.poll(() => vi.getTimerCount()).toBe(1); // it waits for the proxy
  end.abort();
  await kept;
});

test("tries again only what may pass, until it is cancelled", async () => {
  const { port } = await serve((_, response) => response.writeHead(404).end());
  await expect(client.get(`http://127.0.0.1:${port}/`)).rejects.toMatchObject({ kind: "badResponse" });

  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const end = new AbortController();
  const cancelled = expect(client.get("http://127.0.0.1:1/", { signal: end.signal })).rejects.toMatchObject({
    kind: "cancelled",
  });
  await expect.poll(() => vi.getTimerCount()).toBe(1); // it waits for the next attempt
  end.abort();
  await cancelled;
  await expect(client.get("http://127.0.0.1:1/", { signal: end.signal })).rejects.toMatchObject({ kind: "cancelled" });
});
