import { type JsonValue, toJson } from "@bufbuild/protobuf";
import type { Translations } from "../../../core/localization/translations.ts";
import { type Rule, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";

/** What a tile shows in other ways. */
const shownApart = ["list_order", "enabled", "name", "outbound"];

/** Which traffic a rule is about: "Networks" with "TCP", "Domain" with their number. */
export function ruleDetails(rule: Rule, t: Translations): readonly { title: string; text: string }[] {
  const { tileTitle, network } = t.pages.settings.routing.routeRule.rule;
  const titles: Readonly<Record<string, string>> = { ...tileTitle, domain_suffix: tileTitle.domain_suffixe };
  const present = (key: string, value: JsonValue) =>
    Array.isArray(value) ? value.length : key === "network" ? network[value as keyof typeof network] : value;
  return Object.entries(toJson(RuleSchema, rule) as Record<string, JsonValue>)
    .filter(([key]) => !shownApart.includes(key))
    .map(([key, value]) => ({ title: titles[key] ?? key, text: String(present(key, value)) }));
}
