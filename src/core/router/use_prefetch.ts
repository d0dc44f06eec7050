import { useEffect } from "react";
import type { Place } from "./locations.ts";
import { routePages } from "./route_pages.tsx";
import type { AppRoute, RouteName } from "./route_table.ts";

/** Loads the pages that are one step away, while the app has nothing else to do. */
export function usePrefetch(routes: readonly AppRoute[], shown: Place | undefined): void {
  const from = shown?.route.path.split("?")[0];
  useEffect(() => {
    if (!from) return;
    const parentOf = (path: string) => path.slice(0, path.lastIndexOf("/"));
    const near = [from, parentOf(from)];
    const next = routes.filter(({ path }) => near.includes(path) || near.includes(parentOf(path)));
    const idleCallback = requestIdleCallback(async () => {
      // A page that fails to load here is loaded again when it is opened.
      for (const { name } of next) await routePages[name as RouteName].load().catch(() => {});
    });
    return () => cancelIdleCallback(idleCallback);
  }, [routes, from]);
}
