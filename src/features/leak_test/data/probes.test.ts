/*
 * Tests the probes of the leak test on hand-built bytes and on real sockets of the loopback
 * address. One device, made when the module loads and closed after the last test, serves all
 * tests, and its switches keep their state from one test to the next. Helpers open proxies and UDP
 * sockets for a single test and leave the closing to onTestFinished, so no test has to clean up by
 * itself. The expected addresses are fixed values that the device's network gives out.
 */
import { createSocket, type Socket } from "node:dgram";
import { once, setMaxListeners } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { afterAll, expect, it, onTestFinished, test } from "vitest";
import { LocalProxies } from "../../../../host/core/run/local_proxies.ts";
import { createDevice } from "../../../../host/device/create_device.ts";
import { freePort } from "../../../../testing/free_port.ts";
import { DioHttpClient } from "../../../core/http_client/dio_http_client.ts";
import { RegionHints } from "../model/region_hints.ts";
import { askOverUdp, notAsked } from "./ask_over_udp.ts";
import { LeakTestService } from "./leak_test_service.ts";
import { readRegionHints } from "./region_hints_reader.ts";
import { type LocalSocks, socksUdpExchange } from "./socks_udp.ts";
import { parseBindingResponse, StunClient } from "./stun_client.ts";

const device = createDevice();
const platform = device.connect();
const { network } = platform;
afterAll(() => device.close());

/**
 * The controller isn't kept, so nothing can abort this signal during the tests.
 */
const { signal } = new AbortController();
setMaxListeners(0, signal); // all requests share it
const text = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

/**
 * The bytes 0 to 11. As the id comes last in the header, its final 11 stands at index 19, which
 * one row below changes to 99.
 */
const id = Uint8Array.from({ length: 12 }, (_, i) => i);
/**
 * Twenty bytes: the type 0x0101, the length of what follows, the cookie and the id. The high byte
 * of the length is fixed at 0, so a body must stay below 256 bytes.
 */
const header = (length: number) => [1, 1, 0, length, 0x21, 0x12, 0xa4, 0x42, ...id];
const plain = [0, 1, 0, 8, 0, 1, 0, 0, 192, 0, 2, 1];
const hidden = [0, 0x20, 0, 8, 0, 1, 0, 0, 203 ^ 0x21, 0x12, 113 ^ 0xa4, 80 ^ 0x42];
/**
 * Announces 3 bytes but takes up 4, plus 4 for type and length. A parser that ignores the padding
 * would look for the next attribute one byte too early.
 */
const software = [0x80, 0x22, 0, 3, 1, 2, 3, 0];

// In the first row the plain address comes first and must still lose. In the cut-off row the
// header promises 12 bytes and 10 arrive, so the attribute would end at 32 while the data ends at
// 30.
it.each([
  ["the hidden address counts more", [...header(24), ...plain, ...hidden], "203.0.113.80"],
  ["what is unknown is passed over, with its padding", [...header(20), ...software, ...plain], "192.0.2.1"],
  ["an answer that is cut off", [...header(12), ...plain.slice(0, 10)], null],
  ["an answer to somebody else", [...header(12).with(19, 99), ...plain], null],
  ["no answer at all", [1, 2, 3], null],
])("%s", (_, bytes, address) => {
  expect(parseBindingResponse(Uint8Array.from(bytes), id)).toBe(address);
});

async function openProxy(secret: string) {
  const proxies = new LocalProxies();
  const port = await freePort();
  await proxies.open([{ name: "app-in", port, secret }]);
  onTestFinished(() => proxies.open([]));
  return { port, secret };
}

/**
 * Sets no proxy secret, so requests only get through a port that was opened with an empty one.
 */
function serviceThrough(port: number) {
  const http = new DioHttpClient(network, "test");
  http.setProxyPort(port);
  return new LeakTestService(http, network);
}

/**
 * Port 0 lets the system choose. The wait is needed because a socket has no address to read before
 * it listens.
 */
async function openUdp(address = "127.0.0.1", port = 0) {
  const socket = createSocket("udp4").bind(port, address);
  onTestFinished(() => void socket.close());
  await once(socket, "listening");
  return socket;
}

test("UDP goes through the core only with its secret", async () => {
  const { port } = await openProxy("right");
  // A refused sign-in must count as not asked: an asked question without an answer would look as
  // if UDP were blocked further on.
  const ask = (secret: string) => new StunClient(network).publicAddress(6, { port, secret });
  expect(await Promise.all([ask("right"), ask("wrong"), ask("")])).toEqual([
    { asked: true, answer: "2001:db8:80::1" },
    notAsked,
    notAsked,
  ]);
});

test("a lost question is sent again, and only who was asked can answer it", async () => {
  // One stranger shares the server's address but not its port, the other its port but not its
  // address, so both parts have to be compared.
  const [server, otherPort] = [await openUdp(), await openUdp()];
  const remote = { host: "127.0.0.1", port: server.address().port };
  const otherAddress = await openUdp("127.0.0.2", remote.port);
  // The inner listener is added while the first datagram is handled, so it only fires for a second
  // one. Without a repeated question "genuine" is never sent.
  server.once("message", (_, { address, port }) => {
    for (const stranger of [otherPort, otherAddress]) stranger.send("forged", port, address);
    server.once("message", () => server.send("genuine", port, address));
  });
  const prepare = async () => ({ remote, bytes: Uint8Array.of(1) });
  const result = await askOverUdp(network, { from: "127.0.0.1", prepare, read: text });
  expect(result).toEqual({ asked: true, answer: "genuine" });
});

/**
 * How the SOCKS server in the next test behaves: which socket hears the question, which one
 * answers, and what address the client is told.
 */
interface Relay {
  readonly relay: Socket;
  /** Its other socket, if it answers from that one. */
  readonly from?: Socket;
  /** What it announces, if that isn't its own: the last byte of its address, and its port. */
  readonly address?: number;
  readonly port?: number;
}

test("a relay may write the sender in its own way, and an answer from a stranger is no silence", async () => {
  /** What is heard when these senders answer one after the other, each with its number. */
  const ask = async (
    senders: readonly (readonly number[])[],
    { relay, from = relay, address = 1, port = relay.address().port }: Relay,
  ) => {
    relay.on("message", (_, { address, port }) => {
      // Each answer has three zero bytes, the claimed sender and then its index as the payload, so
      // the result tells which answer was taken.
      for (const [i, sender] of senders.entries()) from.send(Buffer.from([0, 0, 0, ...sender, i]), port, address);
    });
    // All replies at once, 12 bytes: 2 for the sign-in, 4 for the result, 4 for the address and 2
    // for the port. This works because the client counts off bytes and doesn't care when they
    // came.
    const replies = Uint8Array.of(5, 0, 5, 0, 0, 1, 127, 0, 0, address, port >> 8, port & 0xff);
    const server = createServer((client) => client.resume().write(replies)).listen(0, "127.0.0.1");
    onTestFinished(() => void server.close());
    await once(server, "listening");
    const socks = { port: (server.address() as AddressInfo).port, secret: "" };
    const accept = ([number = Number.NaN]: Uint8Array) => number;
    return socksUdpExchange(network, socks, { target: "192.0.2.1", port: 53, payload: id, accept });
  };
  const target = [1, 192, 0, 2, 1, 0, 53];
  const strangers = [target.with(4, 99), target.with(6, 99)];
  const asIpv6 = [4, ...Array<number>(10).fill(0), 255, 255, ...target.slice(1)];
  // Neither form gives an address to compare, so such an answer has to be accepted as it is.
  const [asName, unnamed] = [
    [3, 3, ...Buffer.from("dns"), 0, 53],
    [1, 0, 0, 0, 0, 0, 0],
  ];
  // The strangers answer first as 0 and 1; a result of 2 shows that they were passed over for the
  // later genuine one.
  const genuine = [target, asIpv6, asName, unnamed].map(async (sender) =>
    ask([...strangers, sender], { relay: await openUdp() }),
  );
  expect(await Promise.all(genuine)).toEqual(genuine.map(() => ({ asked: true, answer: 2 })));
  const doubtful = [
    ask(strangers, { relay: await openUdp() }),
    ask([target], { relay: await openUdp("0.0.0.0"), address: 2 }),
    ask([target], { relay: await openUdp(), from: await openUdp() }),
  ];
  expect(await Promise.all(doubtful)).toEqual(doubtful.map(() => ({ asked: true, answer: 0 })));
  // Port 0 means that there is no relay, so the question is never sent.
  expect(await ask([target], { relay: await openUdp(), port: 0 })).toEqual(notAsked);
});

test("both DNS tests have the core's DNS server look their names up", async () => {
  const socks = await openProxy("");
  const service = serviceThrough(socks.port);
  // Sorted because servers may be reported in any order; as text, 172 comes before 203.
  const resolversSeen = async (through: LocalSocks | null) => [
    (await service.dnsServers(signal, through)).servers.map(({ ip }) => ip).sort(),
    (await service.ipLeakDnsServers(signal, through)).toSorted(),
  ];
  const [ofCore, ofExit] = ["172.68.50.12", "203.0.113.53"];
  expect(await resolversSeen(socks)).toEqual([
    [ofCore, ofExit],
    [ofCore, ofExit],
  ]);
  expect(await resolversSeen(null)).toEqual([[ofExit], [ofExit]]);
});

test("nothing is asked past a closed proxy, or the user's own address would pass for the exit", async () => {
  const service = serviceThrough(9); // nothing listens there
  // Shows that the network itself works, so the null below can only come from the closed proxy.
  expect(await service.realAddress(signal)).toMatchObject({ ip: "198.51.100.23" });
  expect(await service.exitAddress(signal)).toBeNull();
});

// Expected are the countries in order, without repeats, then the likeliest one. The us of "en-US"
// isn't listed in the first row, while "fr-ZR" as the only usable hint gives cd. ZZ, the
// three-letter USA and Etc/UTC give nothing.
it.each([
  [{ networkCountry: "IR", simCountry: "ir", timeZone: "Europe/Berlin", locales: ["en-US"] }, "ir de", "ir"],
  [{ networkCountry: "de", timeZone: "Asia/Tehran", locales: ["fa-IR"] }, "de ir", "ir"],
  [{ networkCountry: "ZZ", simCountry: "USA", timeZone: "Etc/UTC", locales: ["fr-ZR"] }, "cd", "cd"],
  [{ timeZone: "Iran Standard Time", locales: ["en"] }, "ir", "ir"],
])("%o is in %s, most likely %s", async (switches, countries, primary) => {
  // Both countries are reset first, or a row that leaves them out would inherit those of the row
  // before.
  device.switches.turn({ networkCountry: null, simCountry: null, ...switches });
  const hints = await readRegionHints(platform, "other");
  expect([...RegionHints.countries(hints)].join(" ")).toBe(countries);
  expect(RegionHints.primary(hints)).toBe(primary);
});

test("hints that are no texts are left out", async () => {
  const invoke = async () => ({ network_country: 98, sim_country: "IR", time_zone: {} }) as never;
  device.switches.turn({ locales: ["en"] });
  // Only the channel's answer is replaced; the languages still come from the device, which is why
  // the switch above sets one without a country.
  const hints = await readRegionHints({ ...platform, channels: { ...platform.channels, invoke } }, "other");
  expect(hints).toEqual({ hints: [{ source: "sim", code: "ir" }], timeZone: null });
});
