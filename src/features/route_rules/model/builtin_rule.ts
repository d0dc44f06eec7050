import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { presentRegionName, type Region } from "../../../core/localization/region.ts";
import type { Translations } from "../../../core/localization/translations.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { Outbound, type Rule, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";

/** The rules that every list has; the user can only turn them on and off, move and copy them. */
export type BuiltinRule = "bypassLan" | "systemDirect" | "blockAds" | "bypassRegion";

const { geosite, ruleSets } = webAddresses;
const blocked = ["geosite-category-ads-all", "geosite-malware", "geosite-phishing", "geosite-cryptominers"];

const definitions: Readonly<Record<BuiltinRule, MessageInitShape<typeof RuleSchema>>> = {
  bypassLan: {
    enabled: true,
    outbound: Outbound.direct,
    ipCidrs: [
      "10.0.0.0/8",
      "172.16.0.0/12",
      "192.168.0.0/16",
      "127.0.0.0/8",
      "169.254.0.0/16",
      "224.0.0.0/4",
      "0.0.0.0/32",
      "fc00::/7",
      "fe80::/10",
      "::1/128",
      "ff00::/8",
      "::/128",
    ],
  },
  systemDirect: {
    enabled: false,
    outbound: Outbound.direct,
    ruleSets: ["android", "googlefcm"].map((name) => `${geosite}/rule-set/geosite-${name}.srs`),
    domainSuffixes: ["android.com", "mtalk.google.com"],
  },
  blockAds: {
    enabled: false,
    outbound: Outbound.block,
    ruleSets: [...blocked, "geoip-malware", "geoip-phishing"].map((name) => `${ruleSets}/rule-set/block/${name}.srs`),
  },
  bypassRegion: {
    enabled: true,
    outbound: Outbound.direct,
    // The core puts the user's region in.
    ruleSets: ["geosite", "geoip"].map((kind) => `${ruleSets}/rule-set/country/${kind}-{region}.srs`),
  },
};

const keyOf = (builtin: BuiltinRule) => `builtin:${builtin}`;
/** What `systemDirect` was called in lists of former versions. */
const formerName = "builtin:appleDirect";

export const BuiltinRule = {
  /** None for a rule of the user's own. */
  of({ name }: Rule): BuiltinRule | undefined {
    if (name === formerName) return "systemDirect";
    return (Object.keys(definitions) as BuiltinRule[]).find((builtin) => keyOf(builtin) === name);
  },

  present(builtin: BuiltinRule, t: Translations, region: Region): string {
    const { bypassLan, systemDirect, blockAds, bypassRegion } = t.pages.settings.routing.builtinRules;
    switch (builtin) {
      case "bypassLan":
        return bypassLan;
      case "systemDirect":
        return systemDirect.android;
      case "blockAds":
        return blockAds;
      case "bypassRegion":
        return bypassRegion({ region: presentRegionName(region, t) });
    }
  },
};

/**
 * The list with each built-in rule once, as this version defines it: where the user put it and on or off as they left
 * it; at the head if it was missing.
 */
export function withBuiltinRules(rules: readonly Rule[], region: Region): readonly Rule[] {
  const missing = new Set(Object.keys(definitions) as BuiltinRule[]);
  if (region === "other") missing.delete("bypassRegion");
  const kept = rules.flatMap((rule) => {
    const builtin = BuiltinRule.of(rule);
    if (!builtin) return [rule];
    if (!missing.delete(builtin)) return [];
    return [build(builtin, rule.name === formerName ? undefined : rule.enabled)];
  });
  return [...[...missing].map((builtin) => build(builtin)), ...kept];
}

function build(builtin: BuiltinRule, enabled = definitions[builtin].enabled): Rule {
  return create(RuleSchema, { ...definitions[builtin], name: keyOf(builtin), enabled });
}
