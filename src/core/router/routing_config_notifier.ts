import { hasAnyProfileProvider } from "../../features/profile/data/active_profile.ts";
import type { AsyncValue } from "../state/async_value.ts";
import { Notifier } from "../state/notifier.ts";
import { notifierProvider } from "../state/provider.ts";
import { isMobileBreakpointProvider } from "./adaptive_layout/active_breakpoint_notifier.ts";
import { type BranchName, branchesOf } from "./adaptive_layout/branches.ts";
import { type AppLayout, type AppRoute, routeTable } from "./route_table.ts";

export interface RoutingConfig extends AppLayout {
  readonly routes: readonly AppRoute[];
  readonly branches: readonly BranchName[];
}

/** Stands in until the layout is known: the window's, and whether the user has profiles. */
export const loadingConfig: RoutingConfig = { isMobile: true, showProfiles: false, routes: [], branches: [] };

/** The places that the present layout has. */
export class RoutingConfigNotifier extends Notifier<RoutingConfig> {
  build(): RoutingConfig {
    const isMobile = this.ref.watch(isMobileBreakpointProvider);
    const showProfiles = !isMobile && this.ref.watch(hasAnyProfileProvider, isShown);
    if (isMobile === null || showProfiles === null) return loadingConfig;
    const layout = { isMobile, showProfiles };
    return {
      ...layout,
      routes: routeTable.filter((route: AppRoute) => route.isPresent?.(layout) ?? true),
      branches: branchesOf(isMobile, showProfiles),
    };
  }
}

/** Null while it isn't known. */
const isShown = ({ kind, value }: AsyncValue<boolean>) => value ?? (kind === "loading" ? null : false);

export const routingConfigNotifierProvider = notifierProvider(() => new RoutingConfigNotifier());
