/*
 * Checks how one proxy is taken out of a profile's stored configuration, or out of the engine's
 * when the stored one leaves it open. Each case gives a tag, host and port and the tags that
 * should come out, with an arrow to the detour that an entry keeps.
 */
import { expect, it } from "vitest";
import { singleProxyConfig } from "./single_proxy_config.ts";

/**
 * Covers the odd detours: "Loop" and "Berlin § 2" lead to each other, "Oslo § 3" to itself and
 * "Paris" to a hidden tag. The plain string has to be skipped.
 */
const raw = JSON.stringify({
  outbounds: [
    { tag: "Berlin", server: "a.example", server_port: 443, detour: "Relay § 1", domain_resolver: "dns" },
    { tag: "Berlin § 2", server: "a.example", server_port: 8443, detour: "Loop" },
    { tag: "Loop", detour: "Berlin § 2" },
    { tag: "Paris", server: "p.example", detour: "warp§hide§" },
    { tag: "Oslo § 3", detour: "Oslo § 3" },
    "not an outbound",
  ],
  endpoints: [{ tag: "Relay § 1", type: "wireguard" }],
});
const generated = JSON.stringify({ outbounds: [{ tag: "Berlin § 7", server_port: 1, detour: "gone" }] });

// Port 8443 settles which "Berlin" is meant. "Paris" is found although its host differs, since a
// single match by name is taken without a look at host or port.
it.each([
  [
    { tag: "Berlin § 9", host: "", port: 443 },
    { outbounds: ["Berlin → Relay § 1"], endpoints: ["Relay § 1"] },
  ],
  [{ tag: "Berlin", host: "", port: 8443 }, { outbounds: ["Berlin → Loop", "Loop"] }],
  [{ tag: "Oslo", host: "", port: 0 }, { outbounds: ["Oslo"] }],
  [{ tag: "Paris § x§hide§", host: "other", port: 0 }, { outbounds: ["Paris"] }],
  // Two of that name stay, so that only the engine's configuration can tell.
  [{ tag: "Berlin § 7", host: "a.example", port: 0 }, { outbounds: ["Berlin"] }],
  [{ tag: "Berlin § 7", host: "a.example", port: 2 }, undefined],
  [{ tag: "Rome", host: "", port: 0 }, undefined],
])("takes %o out of its profile with what it connects through", (outbound, expected) => {
  const config = singleProxyConfig(outbound, { raw, generated });
  const summary = (entry: { tag: string; detour?: string }) =>
    entry.detour ? `${entry.tag} → ${entry.detour}` : entry.tag;
  const lists = config && Object.entries(JSON.parse(config) as Record<string, { tag: string; detour?: string }[]>);
  expect(lists && Object.fromEntries(lists.map(([name, entries]) => [name, entries.map(summary)]))).toEqual(expected);
  expect(config ?? "").not.toContain("domain_resolver");
});
