import { afterAll, expect, it, test } from "vitest";
import { LocalProxies } from "../../../../host/core/run/local_proxies.ts";
import { createDevice } from "../../../../host/device/create_device.ts";
import { RegionHints } from "../model/region_hints.ts";
import { readRegionHints } from "./region_hints_reader.ts";
import { socksUdpExchange } from "./socks_udp.ts";
import { parseBindingResponse } from "./stun_client.ts";

const device = createDevice();
const platform = device.connect();
afterAll(() => device.close());

const id = Uint8Array.from({ length: 12 }, (_, i) => i);
const header = (length: number) => [1, 1, 0, length, 0x21, 0x12, 0xa4, 0x42, ...id];
const plain = [0, 1, 0, 8, 0, 1, 0, 0, 192, 0, 2, 1];
const hidden = [0, 0x20, 0, 8, 0, 1, 0, 0, 203 ^ 0x21, 0x12, 113 ^ 0xa4, 80 ^ 0x42];
const software = [0x80, 0x22, 0, 3, 1, 2, 3, 0];

it.each([
  ["the hidden address counts more", [...header(24), ...plain, ...hidden], "203.0.113.80"],
  ["what is unknown is passed over, with its padding", [...header(20), ...software, ...plain], "192.0.2.1"],
  ["an answer that is cut off", [...header(12), ...plain.slice(0, 10)], null],
  ["an answer to somebody else", [...header(12).with(19, 99), ...plain], null],
  ["no answer at all", [1, 2, 3], null],
])("%s", (_, bytes, address) => {
  expect(parseBindingResponse(Uint8Array.from(bytes), id)).toBe(address);
});

test("UDP goes through the core only with its secret", async () => {
  const proxies = new LocalProxies();
  const port = 20_000 + Math.floor(Math.random() * 10_000); // below those that the system gives away
  await proxies.open([{ name: "app-in", port, secret: "right" }]);
  const request = Uint8Array.of(0, 1, 0, 0, ...header(0).slice(4));
  const ask = (secret: string) =>
    socksUdpExchange(
      platform.network,
      { port, secret },
      {
        target: "2606:4700:49::",
        port: 3478,
        payload: request,
        accept: (answer) => parseBindingResponse(answer, id),
      },
    );
  expect(await Promise.all([ask("right"), ask("wrong"), ask("")])).toEqual(["2001:db8:80::1", null, null]);
  await proxies.open([]);
});

it.each([
  [{ networkCountry: "IR", simCountry: "ir", timeZone: "Europe/Berlin", locales: ["en-US"] }, "ir de", "ir"],
  [{ networkCountry: "de", timeZone: "Asia/Tehran", locales: ["fa-IR"] }, "de ir", "ir"],
  [{ networkCountry: "ZZ", simCountry: "USA", timeZone: "Etc/UTC", locales: ["fr-ZR"] }, "cd", "cd"],
  [{ timeZone: "Iran Standard Time", locales: ["en"] }, "ir", "ir"],
])("%o is in %s, most likely %s", async (switches, countries, primary) => {
  device.switches.turn({ networkCountry: null, simCountry: null, ...switches });
  const hints = await readRegionHints(platform, "other");
  expect([...RegionHints.countries(hints)].join(" ")).toBe(countries);
  expect(RegionHints.primary(hints)).toBe(primary);
});
