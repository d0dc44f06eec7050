/*
 * Sorts out which of the route rules really take traffic around the proxy. `of` keeps the rules
 * that are enabled, go out directly and pass `isEffective`, then splits them: the built-in region
 * rule becomes `region`, and rules that aren't built in give their names. The leak test's report
 * turns a true `any` into the verdict unsure.
 */
import { type Region, regions } from "../../../core/localization/region.ts";
import { Network, Outbound, type Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { BuiltinRule } from "../../route_rules/model/builtin_rule.ts";

/** What the routing rules send around the proxy. */
export interface RoutingRisk {
  /** Set while the sites of the user's region are reached directly. */
  readonly region: Region | null;
  /** The names of the user's own rules that send something directly. */
  readonly rules: readonly string[];
}

export const RoutingRisk = {
  any: ({ region, rules }: RoutingRisk): boolean => region !== null || rules.length > 0,

  of(regionText: string, rules: readonly Rule[]): RoutingRisk {
    const region = regions.find((name) => name === regionText) ?? "other";
    const direct = rules.filter(
      (rule) =>
        rule.enabled &&
        (rule.outbound === Outbound.direct || rule.outbound === Outbound.direct_with_fragment) &&
        isEffective(rule, regionText !== "" && regionText !== "other"),
    );
    const bypassesRegion = direct.some((rule) => BuiltinRule.of(rule) === "bypassRegion");
    return {
      region: region !== "other" && bypassesRegion ? region : null,
      rules: direct.filter((rule) => !BuiltinRule.of(rule)).map(({ name = "" }) => name),
    };
  },
};

/** Whether any traffic can match the rule. */
function isEffective(rule: Rule, hasRegion: boolean): boolean {
  const destinations = [rule.ipCidrs, rule.domains, rule.domainSuffixes, rule.domainKeywords, rule.domainRegexes];
  if (destinations.some((list) => list.length > 0)) return true;
  // A set whose name holds {region} counts only while a region is chosen. With the region "other",
  // a rule without destinations whose sole set is such a one is left with an empty list, and the
  // next check drops it even if it also names ports.
  const ruleSets = rule.ruleSets.filter((set) => set.trim() !== "" && (hasRegion || !set.includes("{region}")));
  if (rule.ruleSets.length > 0 && ruleSets.length === 0) return false;
  const others = [rule.sourceIpCidrs, rule.portRanges, rule.sourcePortRanges, rule.protocols];
  const programs = [rule.processNames, rule.processPaths, rule.packageNames];
  return (
    [ruleSets, ...others, ...programs].some((list) => list.length > 0) || (rule.network ?? Network.all) !== Network.all
  );
}
