/*
 * Checks which local ports the settings ask for, and then drives LocalProxies over real loopback
 * sockets: HTTP and SOCKS5 on one port, relayed datagrams, and an opening that fails. A small web
 * server and a UDP echo serve as the targets and live for the whole run. The tests share one
 * LocalProxies, so an empty list is opened after each of them to leave no port behind for the
 * next.
 */
import { createSocket } from "node:dgram";
import { once } from "node:events";
import { createServer, request } from "node:http";
import { type AddressInfo, connect } from "node:net";
import { setTimeout } from "node:timers/promises";
import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import { freePort } from "../../../testing/free_port.ts";
import { LocalProxies, localPorts } from "./local_proxies.ts";
import { readBytes } from "./socks5.ts";

const proxies = new LocalProxies();
const web = createServer((_, response) => response.end("hello"));
const echo = createSocket("udp4", (message, { port }) => echo.send(message, port, "127.0.0.1"));
/**
 * Known only once the server listens, since port 0 lets the system choose; read it inside tests,
 * not while they are being declared.
 */
let webPort = 0;

beforeAll(async () => {
  web.listen(0, "127.0.0.1");
  await once(web, "listening");
  webPort = (web.address() as AddressInfo).port;
  echo.bind(0, "127.0.0.1");
  await once(echo, "listening");
});
afterEach(() => proxies.open([]));
afterAll(() => {
  web.close();
  echo.close();
});

test.each([
  ["proxy mode opens the mixed port without a password", {}, ["mixed-in 1000 "]],
  ["VPN mode keeps it closed", { "enable-tun": true }, []],
  ["unless it was asked for", { "enable-tun": true, "local-proxy-in-vpn": true }, ["mixed-in 1000 "]],
  ["it asks for the password on request", { "local-proxy-auth": true }, ["mixed-in 1000 pass"]],
  ["but not as system proxy", { "local-proxy-auth": true, "set-system-proxy": true }, ["mixed-in 1000 "]],
  ["sharing always asks", { "allow-connection-from-lan": true }, ["mixed-in 1000 ", "sharing-in 2000 pass"]],
  ["the app's own port is always open", { "enable-mixed-port": false, "app-proxy-port": 3000 }, ["app-in 3000 own"]],
])("%s", (_, settings, expected) => {
  // The settings of a case are spread last, so they can override these defaults, as
  // "enable-mixed-port": false does. In the expected texts, a port without a secret ends in a
  // space.
  const all = { "enable-mixed-port": true, "mixed-port": 1000, "lan-sharing-port": 2000, "app-proxy-secret": "own" };
  const ports = localPorts({ ...all, "lan-sharing-password": "pass", ...settings });
  expect(ports.map(({ name, port, secret }) => `${name} ${port} ${secret}`)).toEqual(expected);
});

test("one port speaks HTTP and SOCKS5, and lets in only who knows the secret", async () => {
  const port = await freePort();
  await proxies.open([{ name: "app-in", port, secret: "secret" }]);

  const get = async (secret: string) => {
    const authorization = `Basic ${Buffer.from(`korvane:${secret}`).toString("base64")}`;
    // The connection goes to the proxy's port, while the full address in the path names the web
    // server to fetch from.
    const call = request({
      port,
      path: `http://127.0.0.1:${webPort}/`,
      headers: { "proxy-authorization": authorization },
    });
    const [response] = await once(call.end(), "response");
    // Nobody reads the body, so it has to be drained for the response to finish.
    response.resume();
    return response.statusCode;
  };
  expect(await get("secret")).toBe(200);
  expect(await get("guess")).toBe(407);

  const client = await signIn(port, "secret");
  client.write(Buffer.from([5, 1, 0, 3, 9, ...Buffer.from("127.0.0.1"), webPort >> 8, webPort & 0xff]));
  // All ten bytes of the reply must be taken off the stream, or the rest would show up in front of
  // the web server's answer.
  expect((await readBytes(client, 10))[1]).toBe(0);
  // HTTP/1.0 without keep-alive makes the server close after its answer; toArray below waits for
  // that end.
  client.write("GET / HTTP/1.0\r\n\r\n");
  expect((await client.setEncoding("latin1").toArray()).join("")).toMatch(/^HTTP\/1.1 200 OK.*hello$/s);
  await expect(signIn(port, "guess")).rejects.toThrow("refused");
});

test("datagrams are relayed until the client leaves", async () => {
  const port = await freePort();
  await proxies.open([{ name: "app-in", port, secret: "secret" }]);
  const socket = createSocket("udp4").bind(0, "127.0.0.1");
  await once(socket, "listening");
  const client = await signIn(port, "secret");
  const own = socket.address().port;
  // This request asks for a datagram relay and tells it the client's own port, which is why the
  // socket must be listening before. The relay's port is in the last two bytes of the reply, at
  // offset 8.
  client.write(Buffer.from([5, 3, 0, 1, 127, 0, 0, 1, own >> 8, own & 0xff]));
  const relay = (await readBytes(client, 10)).readUInt16BE(8);
  const target = echo.address().port;
  // The header in front of "ping" names the echo as target. The answer names it as source, in the
  // same form, so the whole datagram is expected back unchanged.
  const datagram = Buffer.from([0, 0, 0, 1, 127, 0, 0, 1, target >> 8, target & 0xff, ...Buffer.from("ping")]);
  socket.send(datagram, relay, "127.0.0.1");
  expect((await once(socket, "message"))[0]).toEqual(datagram);
  client.end();
  socket.close();
  // The relay lets go of its port some time after the client has left, so binding to it is tried
  // again until it works or ten seconds are over.
  await vi.waitFor(async () => {
    const successor = createSocket("udp4").bind(relay, "127.0.0.1");
    await once(successor, "listening"); // fails while the relay has the port
    successor.close();
  }, 10_000);
});

test("a port that is taken changes nothing about the open ones", async () => {
  const port = await freePort();
  await proxies.open([{ name: "app-in", port, secret: "" }]);
  // The web server holds this port, so opening must fail; the port opened before has to accept a
  // connection all the same.
  await expect(proxies.open([{ name: "mixed-in", port: webPort, secret: "" }])).rejects.toThrow("EADDRINUSE");
  const client = connect(port, "127.0.0.1");
  await once(client, "connect");
  client.destroy();
});

async function signIn(port: number, secret: string) {
  const client = connect(port, "127.0.0.1");
  client.write(Buffer.from([5]));
  await setTimeout(5); // a network may deliver it in pieces
  client.write(Buffer.from([1, 2]));
  await readBytes(client, 2);
  // Name and secret each follow their length in one byte, 7 for "korvane". The length counts
  // characters, so secrets here must be ASCII and at most 255 long.
  client.write(Buffer.from([1, 7, ...Buffer.from("korvane"), secret.length, ...Buffer.from(secret)]));
  if ((await readBytes(client, 2))[1] !== 0) throw new Error("refused");
  return client;
}
