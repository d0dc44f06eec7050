/** How a page comes in over the one below: from the end side, or in place. */
export type TransitionType = "slide" | "fade";

export interface AppLayout {
  readonly isMobile: boolean;
  readonly showProfiles: boolean;
}

export interface AppRoute {
  readonly name: string;
  /** Without the part after the "?", which names a parameter of the query, it lies under the path of its parent. */
  readonly path: string;
  readonly transition?: TransitionType;
  /** Stands in place of the shell until the user is through. */
  readonly isGate?: true;
  /** Always there when left out. */
  readonly isPresent?: (layout: AppLayout) => boolean;
}

const onPhones = ({ isMobile }: AppLayout) => isMobile;
const onWideScreens = ({ isMobile }: AppLayout) => !isMobile;
const withProfiles = ({ isMobile, showProfiles }: AppLayout) => !isMobile && showProfiles;

const rule = "/settings/routing-options/rule/:orderId";

/** Every place in the app. `route_pages.tsx` has the pages; in each layout a name belongs to one place at most. */
export const routeTable = [
  { name: "home", path: "/home" },
  { name: "proxies", path: "/home/proxies", transition: "fade" },
  { name: "leakTest", path: "/home/leak-test", transition: "slide" },
  { name: "networkCheck", path: "/home/network-check", transition: "slide" },
  { name: "connections", path: "/home/connections", transition: "slide" },
  { name: "profileDetails", path: "/home/profile-details/:id", transition: "fade", isPresent: onPhones },

  { name: "profiles", path: "/profiles", isPresent: withProfiles },
  { name: "profileDetails", path: "/profiles/profile-details/:id", transition: "fade", isPresent: withProfiles },

  { name: "settings", path: "/settings" },
  { name: "general", path: "/settings/general", transition: "slide" },
  { name: "autoSelect", path: "/settings/auto-select", transition: "slide" },
  { name: "routingOptions", path: "/settings/routing-options?routeRule", transition: "slide" },
  { name: "rule", path: rule, transition: "slide" },
  { name: "genericList", path: `${rule}/generic-list/:ruleEnum`, transition: "slide" },
  { name: "packageNames", path: `${rule}/package-names`, transition: "slide" },
  { name: "appList", path: "/settings/routing-options/app-list", transition: "slide" },
  { name: "dnsOptions", path: "/settings/dns-options", transition: "slide" },
  { name: "inboundOptions", path: "/settings/inbound-options", transition: "slide" },
  { name: "tlsTricks", path: "/settings/tls-tricks", transition: "slide" },
  { name: "advanced", path: "/settings/advanced", transition: "slide" },
  { name: "filternet", path: "/settings/advanced/filternet", transition: "slide" },
  { name: "subscriptionOptions", path: "/settings/subscription", transition: "slide" },
  { name: "killSwitchOptions", path: "/settings/kill-switch", transition: "slide" },
  { name: "chainOptions", path: "/settings/chain-options", transition: "slide" },
  { name: "logs", path: "/settings/logs", transition: "slide", isPresent: onPhones },
  { name: "about", path: "/settings/about", transition: "slide", isPresent: onPhones },

  { name: "logs", path: "/logs", isPresent: onWideScreens },
  { name: "about", path: "/about", isPresent: onWideScreens },

  { name: "intro", path: "/intro?url", transition: "fade", isGate: true },
  { name: "login", path: "/login", transition: "fade", isGate: true },
  { name: "larkfellAccount", path: "/larkfell-account", transition: "slide" },
] as const satisfies readonly AppRoute[];

type Row = (typeof routeTable)[number];
export type RouteName = Row["name"];

/** What a page is given: the parameters of its path, and those of its query as far as they are there. */
export type RouteParameters<Name extends RouteName> = ParametersOf<Extract<Row, { name: Name }>["path"]>;

type ParametersOf<Path extends string> = Path extends `${infer Place}?${infer Query}`
  ? ParametersOf<Place> & { readonly [K in Query]?: string }
  : { readonly [K in NamesIn<Path>]: string };

type NamesIn<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | NamesIn<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;
