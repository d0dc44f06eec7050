import { expect, test } from "vitest";
import {
  carryOvpnUserEdits,
  hasOvpnEndpoint,
  ovpnJsonTrusting,
  ovpnJsonWithCredentials,
  ovpnUsername,
} from "./ovpn_endpoints.ts";

const endpoint = (tag: string, server: string, more: object = {}) => ({ type: "openvpn-client", tag, server, ...more });
const config = (...endpoints: object[]) =>
  JSON.stringify({ outbounds: [], endpoints: [{ type: "wireguard", tag: "W" }, ...endpoints] });
const endpointsOf = (text: string) => JSON.parse(text).endpoints.slice(1);

test("an answer of the user changes the endpoint that it is for", () => {
  const tls = { enabled: true, certificate: "provider's", certificate_path: "ca.crt" };
  const given = config(endpoint("A", "a.example"), endpoint("B", "b.example", { tls }));
  const signed = ovpnJsonWithCredentials(given, "B", { username: "me", password: "p" });
  const trusting = ovpnJsonTrusting(signed, "B", "ab01");
  expect(endpointsOf(trusting)).toEqual([
    endpoint("A", "a.example"),
    endpoint("B", "b.example", {
      username: "me",
      password: "p",
      tls: { enabled: true, peer_fingerprint: ["ab01"] },
    }),
  ]);
  expect([ovpnUsername(signed, "A"), ovpnUsername(signed, "B")]).toEqual([null, "me"]);
  expect(() => ovpnJsonTrusting(given, "C", "ab01")).toThrow("no OpenVPN endpoint [C]");
  expect(endpointsOf(ovpnJsonTrusting(config(endpoint("A", "a.example")), "C", "ab01"))).toHaveLength(1);
});

test("all else in the configuration is written again as it was", () => {
  const given = (member: string) => `{
  "route": {
    "b": 9007199254740993,
    "10": 1.50
  },
  "endpoints": [
    {
      "type": "openvpn-client",
      "tag": "A"${member}
    }
  ]
}`;
  const mine = ',\n      "username": "me",\n      "password": "p"';
  expect(ovpnJsonWithCredentials(given(""), "A", { username: "me", password: "p" })).toBe(given(mine));
  expect(carryOvpnUserEdits(given(mine), given(""))).toBe(given(mine));
});

test.each(["", "openvpn-client", '["openvpn-client"]', config()])("%j has no OpenVPN endpoint", (text) => {
  expect(hasOvpnEndpoint(text)).toBe(false);
  expect(() => ovpnJsonTrusting(text, "A", "ab01")).toThrow("no OpenVPN endpoint");
  expect(carryOvpnUserEdits(text, text)).toBe(text);
});

const mine = { username: "me", password: "p" };
test.each([
  ["stay with an endpoint", [endpoint("A", "a", mine)], [endpoint("A", "a")], [mine]],
  [
    "give way to the provider's",
    [endpoint("A", "a", mine)],
    [endpoint("A", "a", { username: "x" })],
    [{ username: "x" }],
  ],
  [
    "follow the server to another tag",
    [endpoint("A", "a", mine)],
    [endpoint("A", "b"), endpoint("B", "a")],
    [{}, mine],
  ],
  ["follow the tag to a new server", [endpoint("A", "a", mine)], [endpoint("A", "b")], [mine]],
])("after an update the user's credentials %s", (_, before, after, carried) => {
  const updated = endpointsOf(carryOvpnUserEdits(config(...before), config(...after)));
  expect(updated).toEqual(after.map((endpoint, i) => ({ ...endpoint, ...carried[i] })));
});

test("after an update a certificate that the user trusted is trusted, one that the provider named is not", () => {
  const trusted = endpoint("A", "a", { tls: { peer_fingerprint: ["ab01"] } });
  const named = endpoint("B", "b", { tls: { certificate: "old", peer_fingerprint: ["cd02"] } });
  const next = ["A", "B"].map((tag) => endpoint(tag, tag.toLowerCase(), { tls: { certificate: "new" } }));
  const updated = endpointsOf(carryOvpnUserEdits(config(trusted, named), config(...next)));
  expect(updated.map(({ tls }: { tls: object }) => tls)).toEqual([
    { peer_fingerprint: ["ab01"] },
    { certificate: "new" },
  ]);
});
