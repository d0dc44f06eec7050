/*
 * Ties each list that a rule can hold to its field in the rule, the key of its title and, for
 * some, a check with the key of its error text. The other functions only look entries up in that
 * one table, so a list's name, field and texts stay together, and the type of the names follows
 * from the table's keys.
 */
import type { Translations } from "../../../core/localization/translations.ts";
import {
  isDomain,
  isDomainSuffix,
  isIpCidr,
  isPortOrPortRange,
  isProcessName,
  isProcessPath,
  isProxyFilter,
  isUrl,
} from "../../../core/utils/text/text_checks.ts";

/** The lists of a rule: their fields, titles and what they take. */
const lists = {
  ruleSet: { field: "ruleSets", title: "rule_set", isValid: isUrl, hint: "validUrl" },
  packageName: { field: "packageNames", title: "package_name" },
  processName: { field: "processNames", title: "process_name", isValid: isProcessName, hint: "validProcessName" },
  processPath: { field: "processPaths", title: "process_path", isValid: isProcessPath, hint: "validProcessPath" },
  portRange: { field: "portRanges", title: "port_range", isValid: isPortOrPortRange, hint: "validPortRange" },
  sourcePortRange: {
    field: "sourcePortRanges",
    title: "source_port_range",
    isValid: isPortOrPortRange,
    hint: "validPortRange",
  },
  ipCidr: { field: "ipCidrs", title: "ip_cidr", isValid: isIpCidr, hint: "validIpCidr" },
  sourceIpCidr: { field: "sourceIpCidrs", title: "source_ip_cidr", isValid: isIpCidr, hint: "validIpCidr" },
  domain: { field: "domains", title: "domain", isValid: isDomain, hint: "validDomain" },
  domainSuffix: {
    field: "domainSuffixes",
    title: "domain_suffixe",
    isValid: isDomainSuffix,
    hint: "validDomainSuffix",
  },
  domainKeyword: { field: "domainKeywords", title: "domain_keyword" },
  domainRegex: { field: "domainRegexes", title: "domain_regex", isValid: isProxyFilter, hint: "validProxyFilter" },
} as const;

/** Names a list of a rule, also in the address of its page. */
export type RuleEnum = keyof typeof lists;

export const RuleEnum = {
  values: Object.keys(lists) as readonly RuleEnum[],

  // Thanks to `as const` the result is typed as the field names themselves, so it can index a
  // `Rule`.
  fieldOf: (list: RuleEnum) => lists[list].field,

  present: (list: RuleEnum, t: Translations): string =>
    t.pages.settings.routing.routeRule.rule.tileTitle[lists[list].title],

  /** Tells what is wrong with a text. Some lists take every text. */
  validator(list: RuleEnum, t: Translations): (text: string) => string | null {
    const entry = lists[list];
    // `packageName` and `domainKeyword` have no `isValid`, so they give null for whatever is
    // typed. For `portRange`, a text that `isPortOrPortRange` refuses gives the translation under
    // `validPortRange`.
    return (text) =>
      "isValid" in entry && !entry.isValid(text) ? t.pages.settings.routing.routeRule.rule[entry.hint] : null;
  },
};
