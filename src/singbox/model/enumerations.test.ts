/*
 * Checks lookups that depend on text put together or received at run time: the keys of
 * translations and the names that come from the core.
 */
import { expect, it } from "vitest";
import { english as t } from "../../core/localization/translations.ts";
import { ChainMode } from "./chain_mode.ts";
import { DefaultProxy } from "./default_proxy.ts";
import { IPv6Mode } from "./ipv6_mode.ts";
import { ProxyType } from "./proxy_type.ts";
import { PsiphonRegion } from "./psiphon_region.ts";

it("builds the keys of its texts right", () => {
  // The first case covers the code "in", which is stored under another key; the last two append
  // "Description" to the key.
  expect([
    PsiphonRegion.present("india", t),
    PsiphonRegion.present("auto", t),
    IPv6Mode.describe("preferIPv4", t),
    DefaultProxy.describe("firstAlive", t),
  ]).toEqual([
    "India (in)",
    "Auto",
    "IPv4 first. IPv6 only through a proxy verified to carry it.",
    "The profile's first server that works, in the profile's order",
  ]);
});

it("knows the names that come from the core", () => {
  expect(["warp_masque", "psiphon", ""].map(ChainMode.fromKey)).toEqual(["warp", "psiphon", null]);
  // Every plain object inherits "constructor", so this name shows that only the table's own keys
  // count; it becomes "unknown", which has no label.
  expect(["VLESS", "ikev2-client", "constructor"].map((name) => ProxyType.label(ProxyType.fromJson(name)))).toEqual([
    "VLESS",
    "IKEv2",
    undefined,
  ]);
});
