/*
 * Pairs each route name with a `PageSource` that imports the page's module on demand, so
 * evaluating this table loads no page. `PageFrame` looks a source up by the route's name and
 * renders its `View`, or calls `load` first while that is still undefined. The mapped type demands
 * an entry for every `RouteName` and ties its props to the path: `genericList` gets `orderId` and
 * `ruleEnum`, while `routingOptions` gets an optional `routeRule`. Names that `routeTable` lists
 * twice for different layouts, such as `logs`, share one entry.
 */
import { type LoadView, PageSource } from "./page_source.ts";
import type { RouteName, RouteParameters } from "./route_table.ts";

/** Maps each route to its page. A page is its file's default export and gets the route's parameters as props. */
export const routePages: { readonly [Name in RouteName]: PageSource<RouteParameters<Name>> } = {
  home: page(() => import("../../features/home/overview/home_page.tsx")),
  proxies: page(() => import("../../features/proxy/overview/proxies_overview_page.tsx")),
  leakTest: page(() => import("../../features/leak_test/overview/leak_test_page.tsx")),
  networkCheck: page(() => import("../../features/network_check/overview/network_check_page.tsx")),
  connections: page(() => import("../../features/connections/overview/connections_page.tsx")),
  profileDetails: page(() => import("../../features/profile/details/profile_details_page.tsx")),
  profiles: page(() => import("../../features/profile/overview/profiles_page.tsx")),
  settings: page(() => import("../../features/settings/overview/settings_page.tsx")),
  general: page(() => import("../../features/settings/overview/general_page.tsx")),
  autoSelect: page(() => import("../../features/settings/overview/auto_select_page.tsx")),
  routingOptions: page(() => import("../../features/settings/overview/routing_options_page.tsx")),
  rule: page(() => import("../../features/route_rules/overview/rule_page.tsx")),
  genericList: page(() => import("../../features/route_rules/overview/generic_list_page.tsx")),
  packageNames: page(() => import("../../features/route_rules/overview/package_names_page.tsx")),
  appList: page(() => import("../../features/app_based_routing/overview/app_list_page.tsx")),
  dnsOptions: page(() => import("../../features/settings/overview/dns_options_page.tsx")),
  inboundOptions: page(() => import("../../features/settings/overview/inbound_options_page.tsx")),
  tlsTricks: page(() => import("../../features/settings/overview/tls_tricks_page.tsx")),
  advanced: page(() => import("../../features/settings/overview/advanced_page.tsx")),
  filternet: page(() => import("../../features/filternet/overview/filternet_report_page.tsx")),
  subscriptionOptions: page(() => import("../../features/settings/overview/subscription_page.tsx")),
  killSwitchOptions: page(() => import("../../features/kill_switch/overview/kill_switch_page.tsx")),
  chainOptions: page(() => import("../../features/settings/overview/chain_options_page.tsx")),
  logs: page(() => import("../../features/log/overview/logs_page.tsx")),
  about: page(() => import("../../features/about/overview/about_page.tsx")),
  intro: page(() => import("../../features/intro/overview/intro_page.tsx")),
  login: page(() => import("../../features/larkfell_auth/overview/login_page.tsx")),
  larkfellAccount: page(() => import("../../features/larkfell_auth/overview/larkfell_account_page.tsx")),
};

/**
 * This has to stay a function declaration: `routePages` calls it while the module is being
 * evaluated, and only hoisting makes it available that early. A `const` in this place would throw.
 */
function page<Parameters>(load: LoadView<Parameters>) {
  // The source outlives the page's components, so a page opened a second time finds `View` set and
  // renders without waiting. If the import fails, `View` stays undefined and the next `load` tries
  // again.
  return new PageSource(load);
}
