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

/** This placeholder is used until the window's breakpoint and, on wide screens, the presence of profiles are known. */
export const loadingConfig: RoutingConfig = { isMobile: true, showProfiles: false, routes: [], branches: [] };

/** Provides the routes and branches of the current layout. */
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

/** Tells whether the profiles branch is shown, or returns null while the profiles are loading. */
const isShown = ({ kind, value }: AsyncValue<boolean>) => value ?? (kind === "loading" ? null : false);

export const routingConfigNotifierProvider = notifierProvider(() => new RoutingConfigNotifier());
