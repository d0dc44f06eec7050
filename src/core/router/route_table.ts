/** A page enters by sliding in from the side or by fading in. */
export type TransitionType = "slide" | "fade";

export interface AppLayout {
  readonly isMobile: boolean;
  readonly showProfiles: boolean;
}

export interface AppRoute {
  readonly name: string;
  /** The path extends the path of the parent route. A name after "?" declares a query parameter. */
  readonly path: string;
  readonly transition?: TransitionType;
  /** A gate replaces the shell until the user has completed it. */
  readonly isGate?: true;
  /** Tells whether a layout has this route. If it is left out, every layout has it. */
  readonly isPresent?: (layout: AppLayout) => boolean;
}

const onPhones = ({ isMobile }: AppLayout) => isMobile;
const onWideScreens = ({ isMobile }: AppLayout) => !isMobile;
const withProfiles = ({ isMobile, showProfiles }: AppLayout) => !isMobile && showProfiles;

const rule = "/settings/routing-options/rule/:orderId";

/** Lists every route; `route_pages.tsx` has their pages. Within one layout, each name is unique. */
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

/** The props of a page: the parameters of its path, and the optional one of its query. */
export type RouteParameters<Name extends RouteName> = ParametersOf<Extract<Row, { name: Name }>["path"]>;

type ParametersOf<Path extends string> = Path extends `${infer Place}?${infer Query}`
  ? ParametersOf<Place> & { readonly [K in Query]?: string }
  : { readonly [K in NamesIn<Path>]: string };

type NamesIn<Path extends string> = Path extends `${string}:${infer Name}/${infer Rest}`
  ? Name | NamesIn<Rest>
  : Path extends `${string}:${infer Name}`
    ? Name
    : never;
