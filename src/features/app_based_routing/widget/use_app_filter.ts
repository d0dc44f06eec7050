import { useDeferredValue, useMemo, useState } from "react";
import type { AppPackageInfo } from "../../../core/platform/device.ts";

export type AppFilter = ReturnType<typeof useAppFilter>;

/** Which of the apps on a page its user wants to see. */
export function useAppFilter(apps: readonly AppPackageInfo[]) {
  const [query, setQuery] = useState("");
  const [hidesSystemApps, setHidesSystemApps] = useState(false);
  const sought = useDeferredValue(query).trim().toLowerCase(); // typing goes first
  const shown = useMemo(
    () =>
      apps.filter(
        ({ packageName, name, isSystem }) =>
          !(isSystem && hidesSystemApps) &&
          (packageName.toLowerCase().includes(sought) || name.toLowerCase().includes(sought)),
      ),
    [apps, hidesSystemApps, sought],
  );
  return { shown, isSearch: sought !== "", query, setQuery, hidesSystemApps, setHidesSystemApps };
}
