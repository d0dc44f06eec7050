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

/** A stack lists its pages from the bottom up, so the shown page is the last one. */
export type Stack = readonly Place[];

/** Every branch of the shell keeps its stack while another one is shown. The stack "above" covers the whole shell. */
type StackName = BranchName | "above";

export interface RouterState {
  readonly config: RoutingConfig;
  readonly stacks: { readonly [Name in StackName]?: Stack };
  /** The shown branch, or null while a gate (the intro or the login) replaces the shell. */
  readonly branch: BranchName | null;
}

type Arguments<Name extends RouteName> =
  Record<never, never> extends RouteParameters<Name>
    ? [parameters?: RouteParameters<Name>]
    : [parameters: RouteParameters<Name>];

const nothingShown = { stacks: {}, branch: null };
const maxRedirects = 5;

/** The app's router: it holds the page stacks and navigates between pages. */
export class GoRouterNotifer extends Notifier<RouterState> {
  /** The location that was last asked for. It is opened once the layout is known. */
  #requestedLocation = startLocation();

  build(): RouterState {
    const { ref } = this;
    const links = onErrorResumeNext(ref.read(platformProvider).device.links()).pipe(observeOn(asapScheduler));
    const subscription = links.subscribe((link) => this.#openLink(link));
    ref.onDispose(() => subscription.unsubscribe());
    ref.listen(Preferences.introCompleted, () => this.#applyGates());
    ref.listen(Preferences.loggedIn, () => this.#applyGates());
    ref.listen(routingConfigNotifierProvider, (_, config) => {
      if (config === loadingConfig) return; // the current pages stay until the layout is known
      const { route, parameters } = shownPage(this.state) ?? {};
      const location = route ? locationIn(config, route.name, parameters) : this.#requestedLocation;
      this.state = this.#stateAt(location, { ...nothingShown, config });
    });
    return this.#stateAt(this.#requestedLocation, { ...nothingShown, config: ref.read(routingConfigNotifierProvider) });
  }

  /** Shows a page, with its parent pages below it in the stack. */
  go<Name extends RouteName>(name: Name, ...[parameters]: Arguments<Name>): void {
    this.open(locationIn(this.state.config, name, parameters));
  }

  /** Opens a location of the app, or the target of a deep link. */
  open(location: string): void {
    this.#requestedLocation = location;
    this.state = this.#stateAt(location, this.state);
  }

  /** Pushes a page onto the shown stack. A page outside the shell's branches is opened as with `go`. */
  push<Name extends RouteName>(name: Name, ...[parameters]: Arguments<Name>): void {
    const { config } = this.state;
    const location = locationIn(config, name, parameters);
    const places = placesAt(config.routes, location);
    if (!branchOf(config, places)) this.open(location);
    else if (shownPage(this.state)?.location !== location)
      this.#updateShownStack((pages) => [...pages, ...places.slice(-1)]);
  }

  /** Returns to the page below, if there is one. */
  pop(): void {
    if (canPop(this.state)) this.#updateShownStack((pages) => pages.slice(0, -1));
  }

  /** Handles the back key. From the first page of a branch it leads home, and from home out of the app. */
  back(): void {
    const { branch } = this.state;
    const { channels } = this.ref.read(platformProvider);
    if (canPop(this.state)) this.pop();
    else if (branch && branch !== "home") this.goBranch(0, { toInitialLocation: false });
    else channels.invoke("com.korvane.app/widget", "toBack").catch(() => {});
  }

  /** Shows a branch of the shell as it was left, or resets it to its first page. */
  goBranch(index: number, { toInitialLocation }: { toInitialLocation: boolean }): void {
    const branch = this.state.config.branches[index];
    if (!branch) return;
    if (toInitialLocation || !this.state.stacks[branch]) this.open(`/${branch}`);
    else this.state = { ...this.state, branch };
  }

  /** Opens a deep link. If that removes the shown page, its dialogs close too: nothing would store their results. */
  #openLink(link: string) {
    const page = shownPage(this.state);
    this.open(link);
    const isKept = Object.values(this.state.stacks).some((pages) =>
      pages.some(({ location }) => location === page?.location),
    );
    if (page && !isKept) this.ref.read(overlaysProvider).closeAll();
  }

  #updateShownStack(change: (pages: Stack) => Stack) {
    const { stacks } = this.state;
    const stackName = shownStackName(this.state);
    if (stackName) this.state = { ...this.state, stacks: { ...stacks, [stackName]: change(stacks[stackName] ?? []) } };
  }

  #applyGates() {
    const location = shownPage(this.state)?.location ?? this.#requestedLocation;
    if (!redirect(location, this.#gates)) return;
    this.ref.read(overlaysProvider).closeAll();
    this.open(location);
  }

  #stateAt(location: string, { config, stacks, branch }: RouterState): RouterState {
    if (config === loadingConfig) return { ...nothingShown, config };
    const places = this.#followRedirects(location, config);
    const next = branchOf(config, places);
    if (next) return { config, stacks: { ...stacks, [next]: places, above: [] }, branch: next };
    if (places[0]?.route.isGate) return { config, stacks: { above: places }, branch: null };
    const home = placesAt(config.routes, "/home");
    return { config, stacks: { home, ...stacks, above: places }, branch: branch ?? "home" };
  }

  #followRedirects(start: string, config: RoutingConfig): Stack {
    let location = start;
    for (let redirects = 0; redirects < maxRedirects; redirects++) {
      const redirection = redirect(location, this.#gates);
      if (!redirection || redirection.to === location) {
        const places = placesAt(config.routes, location);
        return places.length > 0 ? places : placesAt(config.routes, "/home");
      }
      location = redirection.to;
      if (redirection.profileLink) this.#offerProfile(redirection.profileLink);
      if (redirection.widgetCommand) this.#runWidgetCommand(redirection.widgetCommand);
    }
    return this.#followRedirects("/home", config); // after too many redirects, the last location may be a forbidden one
  }

  /** Asks the user whether to add a linked profile, after the pages have been drawn. */
  #offerProfile(url: string) {
    setTimeout(() => this.ref.read(bottomSheetsNotifierProvider).showAddProfile({ url, triggeredByDeepLink: true }));
  }

  #runWidgetCommand(command: string) {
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

/** Gives a component the router: `const router = useRouter()`, then `router.go("profileDetails", { id })`. */
export const useRouter = (): GoRouterNotifer => useWatch(goRouterNotiferProvider.notifier);

const shownStackName = ({ stacks, branch }: RouterState) => (stacks.above?.length ? "above" : branch);

export function shownPage(state: RouterState): Place | undefined {
  const stackName = shownStackName(state);
  return stackName ? state.stacks[stackName]?.at(-1) : undefined;
}

/** Tells whether there is a page below the shown one. */
function canPop(state: RouterState): boolean {
  const stackName = shownStackName(state);
  const pages = stackName ? (state.stacks[stackName]?.length ?? 0) : 0;
  return pages > 1 || (stackName === "above" && state.branch !== null);
}

const branchOf = ({ branches }: RoutingConfig, [root]: Stack) =>
  branches.find((name) => root?.location === `/${name}`) ?? null;

/** Returns the location of a named route, or "/home" if the current layout has no such route. */
function locationIn({ routes }: RoutingConfig, name: string, parameters: Parameters = {}): string {
  const route = routes.find((route) => route.name === name);
  return route ? locationOf(route, parameters) : "/home";
}
