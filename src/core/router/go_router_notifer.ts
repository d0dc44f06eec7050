import { asapScheduler, observeOn, onErrorResumeNext } from "rxjs";
import { hasAnyProfileProvider } from "../../features/profile/data/active_profile.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { Preferences } from "../preferences/preferences.ts";
import { Notifier } from "../state/notifier.ts";
import { notifierProvider } from "../state/provider.ts";
import { useWatch } from "../state/react.tsx";
import type { BranchName } from "./adaptive_layout/branches.ts";
import { bottomSheetsNotifierProvider } from "./bottom_sheets/bottom_sheets_notifier.ts";
import { startLocation } from "./browser_history.ts";
import { locationOf, type Parameters, type Place, placesAt } from "./locations.ts";
import { overlaysProvider } from "./overlays.ts";
import { redirect } from "./redirect.ts";
import type { RouteName, RouteParameters } from "./route_table.ts";
import { loadingConfig, type RoutingConfig, routingConfigNotifierProvider } from "./routing_config_notifier.ts";

/** Pages that lie on each other, the shown one last. */
export type Stack = readonly Place[];

/** Every branch of the shell keeps its pages while another one is shown; those above cover the whole shell. */
type StackName = BranchName | "above";

export interface RouterState {
  readonly config: RoutingConfig;
  readonly stacks: { readonly [Name in StackName]?: Stack };
  /** None while a gate stands in the shell's place. */
  readonly branch: BranchName | null;
}

type Arguments<Name extends RouteName> =
  Record<never, never> extends RouteParameters<Name>
    ? [parameters?: RouteParameters<Name>]
    : [parameters: RouteParameters<Name>];

const nothingShown = { stacks: {}, branch: null };
const maxRedirects = 5;

/** The way through the app's pages. */
export class GoRouterNotifer extends Notifier<RouterState> {
  /** Where to go once the layout is known. */
  #awaited = startLocation();

  build(): RouterState {
    const { ref } = this;
    const links = onErrorResumeNext(ref.read(platformProvider).device.links()).pipe(observeOn(asapScheduler));
    const following = links.subscribe((link) => this.#openLink(link));
    ref.onDispose(() => following.unsubscribe());
    ref.listen(Preferences.introCompleted, () => this.#passGates());
    ref.listen(Preferences.loggedIn, () => this.#passGates());
    ref.listen(routingConfigNotifierProvider, (_, config) => {
      if (config === loadingConfig) return; // the present pages stay until then
      const { route, parameters } = shownPage(this.state) ?? {};
      const location = route ? locationIn(config, route.name, parameters) : this.#awaited;
      this.state = this.#arrange(location, { ...nothingShown, config });
    });
    return this.#arrange(this.#awaited, { ...nothingShown, config: ref.read(routingConfigNotifierProvider) });
  }

  /** Shows a page, with those that lead to it below. */
  go<Name extends RouteName>(name: Name, ...[parameters]: Arguments<Name>): void {
    this.open(locationIn(this.state.config, name, parameters));
  }

  /** Goes to a location, or to where a link of another app leads. */
  open(location: string): void {
    this.#awaited = location;
    this.state = this.#arrange(location, this.state);
  }

  /** Lays a page on the shown one. */
  push<Name extends RouteName>(name: Name, ...[parameters]: Arguments<Name>): void {
    const { config } = this.state;
    const location = locationIn(config, name, parameters);
    const places = placesAt(config.routes, location);
    if (!branchOf(config, places)) this.open(location);
    else if (shownPage(this.state)?.location !== location) this.#change((pages) => [...pages, ...places.slice(-1)]);
  }

  /** Back to the page below, if there is one. */
  pop(): void {
    if (canPop(this.state)) this.#change((pages) => pages.slice(0, -1));
  }

  /** The back key: from the first page of a branch it leads home, and from home out of the app. */
  back(): void {
    const { branch } = this.state;
    const { channels } = this.ref.read(platformProvider);
    if (canPop(this.state)) this.pop();
    else if (branch && branch !== "home") this.goBranch(0, { toInitialLocation: false });
    else channels.invoke("com.korvane.app/widget", "toBack").catch(() => {});
  }

  /** Shows a branch of the shell as it was left, or from its first page on. */
  goBranch(index: number, { toInitialLocation }: { toInitialLocation: boolean }): void {
    const branch = this.state.config.branches[index];
    if (!branch) return;
    if (toInitialLocation || !this.state.stacks[branch]) this.open(`/${branch}`);
    else this.state = { ...this.state, branch };
  }

  /** A link also comes while an editor lies over the page; if that page goes, nothing would keep the editor's answer. */
  #openLink(link: string) {
    const page = shownPage(this.state);
    this.open(link);
    const isKept = Object.values(this.state.stacks).some((pages) =>
      pages.some(({ location }) => location === page?.location),
    );
    if (page && !isKept) this.ref.read(overlaysProvider).closeAll();
  }

  #change(change: (pages: Stack) => Stack) {
    const { stacks } = this.state;
    const stackName = shownStackName(this.state);
    if (stackName) this.state = { ...this.state, stacks: { ...stacks, [stackName]: change(stacks[stackName] ?? []) } };
  }

  #passGates() {
    const location = shownPage(this.state)?.location ?? this.#awaited;
    if (!redirect(location, this.#gates)) return;
    this.ref.read(overlaysProvider).closeAll();
    this.open(location);
  }

  #arrange(location: string, { config, stacks, branch }: RouterState): RouterState {
    if (config === loadingConfig) return { ...nothingShown, config };
    const places = this.#follow(location, config);
    const next = branchOf(config, places);
    if (next) return { config, stacks: { ...stacks, [next]: places, above: [] }, branch: next };
    if (places[0]?.route.isGate) return { config, stacks: { above: places }, branch: null };
    const home = placesAt(config.routes, "/home");
    return { config, stacks: { home, ...stacks, above: places }, branch: branch ?? "home" };
  }

  #follow(start: string, config: RoutingConfig): Stack {
    let location = start;
    for (let redirects = 0; redirects < maxRedirects; redirects++) {
      const redirection = redirect(location, this.#gates);
      if (!redirection || redirection.to === location) {
        const places = placesAt(config.routes, location);
        return places.length > 0 ? places : placesAt(config.routes, "/home");
      }
      location = redirection.to;
      if (redirection.profileLink) this.#offerProfile(redirection.profileLink);
      if (redirection.widgetCommand) this.#obeyWidget(redirection.widgetCommand);
    }
    return this.#follow("/home", config); // The last location may be one that nobody should stay at.
  }

  /** Once the pages are drawn. */
  #offerProfile(url: string) {
    setTimeout(() => this.ref.read(bottomSheetsNotifierProvider).showAddProfile({ url, triggeredByDeepLink: true }));
  }

  #obeyWidget(command: string) {
    setTimeout(async () => {
      const { runWidgetCommand } = await import("../../features/home_widget/notifier/widget_command.ts");
      await runWidgetCommand(this.ref, command);
    });
  }

  get #gates() {
    return {
      introCompleted: this.ref.read(Preferences.introCompleted),
      loggedIn: this.ref.read(Preferences.loggedIn),
      hasAnyProfile: this.ref.read(hasAnyProfileProvider).value,
    };
  }
}

export const goRouterNotiferProvider = notifierProvider(() => new GoRouterNotifer());

/** `const router = useRouter()`, then `router.go("profileDetails", { id })`. */
export const useRouter = (): GoRouterNotifer => useWatch(goRouterNotiferProvider.notifier);

const shownStackName = ({ stacks, branch }: RouterState) => (stacks.above?.length ? "above" : branch);

export function shownPage(state: RouterState): Place | undefined {
  const stackName = shownStackName(state);
  return stackName ? state.stacks[stackName]?.at(-1) : undefined;
}

/** Whether the shown page lies on another one. */
function canPop(state: RouterState): boolean {
  const stackName = shownStackName(state);
  const pages = stackName ? (state.stacks[stackName]?.length ?? 0) : 0;
  return pages > 1 || (stackName === "above" && state.branch !== null);
}

const branchOf = ({ branches }: RoutingConfig, [root]: Stack) =>
  branches.find((name) => root?.location === `/${name}`) ?? null;

/** A page that the layout doesn't have leads home. */
function locationIn({ routes }: RoutingConfig, name: string, parameters: Parameters = {}): string {
  const route = routes.find((route) => route.name === name);
  return route ? locationOf(route, parameters) : "/home";
}
