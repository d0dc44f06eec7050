/*
 * Checks how proxies are read from a configuration, then counted, picked and named. Most tests
 * share one configuration that mixes real proxies with entries that must be left out.
 */
import { expect, it } from "vitest";
import { countOfKinds, kindsOf } from "../../proxy/model/proxy_kinds.ts";
import { pickableProxies, profileProxies, transportName } from "./profile_proxy.ts";

/**
 * Of these entries the group, the direct ones, the wrapped "freedom", the hidden tag and the bare
 * text drop out, which leaves six.
 */
const config = JSON.stringify({
  endpoints: [{ type: "wireguard", tag: "Cable § 5" }],
  outbounds: [
    { type: "vless", tag: "Berlin § 1", transport: { type: "RAW" } },
    { type: "trojan", tag: "Paris § 2", transport: { type: "kcp" } },
    { type: "vmess", tag: "Rome § 3", transport: null },
    { type: "shadowsocks", tag: "Oslo § 4", transport: { type: "ws" } },
    { type: "hysteria2" },
    { type: "urltest", tag: "auto" },
    { type: "direct", tag: "direct" },
    { type: "direct", tag: "direct-out" },
    { type: "xray", tag: "wrapped", xray_outbound_raw: { protocol: "freedom", settings: {} } },
    { type: "vless", tag: "relay §hide§" },
    "not an outbound",
  ],
});

it("reads what a person would count as proxies", () => {
  const proxies = profileProxies(config);
  // The endpoint comes last although the configuration lists it first. RAW and a null transport
  // both read as tcp, while shadowsocks gets no transport in spite of its "ws".
  expect(proxies.map(({ tag, type, transport }) => [tag, type, transport].join())).toEqual([
    "Berlin § 1,vless,tcp",
    "Paris § 2,trojan,mkcp",
    "Rome § 3,vmess,tcp",
    "Oslo § 4,shadowsocks,",
    ",hysteria2,",
    "Cable § 5,wireguard,",
  ]);
  expect(kindsOf(proxies).transports).toEqual([
    ["tcp", 2],
    ["mkcp", 1],
  ]);
});

it("offers each tag once to be picked, and no proxy without one", () => {
  // The second A loses to the first, whatever its type.
  const outbounds = [{ type: "ssh", tag: "A" }, { type: "ssh" }, { type: "tor", tag: "A" }];
  expect(pickableProxies(profileProxies(JSON.stringify({ outbounds })))).toMatchObject([{ type: "ssh", tag: "A" }]);
});

it("has none for what is no configuration, and says so when one is broken", () => {
  // A null list counts as empty, but the object below is an error.
  expect(["", "[]", "{}", '{"outbounds":null}'].map(profileProxies)).toEqual([[], [], [], []]);
  expect(() => profileProxies('{"outbounds":{}}')).toThrow("outbounds");
  expect(() => profileProxies('{"outbounds":[{"tag":1}]}')).toThrow("tag");
});

// No proxy is shadowsocks over tcp, so that row falls back to all six; "VLESS" shows that case
// doesn't matter.
it.each([
  [["VLESS", "wireguard"], [], 2],
  [[], ["tcp"], 2],
  [["shadowsocks"], ["tcp"], 6],
  [[], [], 6],
])(
  "counts the proxies of protocols %j over transports %j, or all when there are none",
  (protocols, transports, count) => {
    expect(countOfKinds(profileProxies(config), protocols, transports)).toBe(count);
  },
);

it("writes transports as their makers do", () => {
  // Only gRPC is in the table of names; the others are put in upper case, where ß becomes SS.
  expect(["ws", "grpc", "h3ß"].map(transportName)).toEqual(["WS", "gRPC", "H3SS"]);
});
