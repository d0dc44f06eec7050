/*
 * Describes a user's proposed changes to an app list and turns them into a JSON file, its name and
 * a message to go with it. The interface and the object of functions share one name, so a single
 * import serves as type and as value. File and caption both ignore duplicate packages, so their
 * numbers agree.
 */
import type { Region } from "../../../core/localization/region.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";

/** What a user would change in the makers' list of apps for a region and mode. */
export interface AppListContribution {
  readonly region: Region;
  readonly mode: AppProxyMode;
  readonly addedPkgs: readonly string[];
  readonly removedPkgs: readonly string[];
  /** What the apps are called, by package name. */
  readonly names: ReadonlyMap<string, string>;
  readonly app: { readonly version: string; readonly build: string };
  readonly os: { readonly name: string; readonly version: string };
  readonly createdAt: Date;
}

/**
 * Without a comparator the order goes by code units, not by the locale, so equal sets give equal
 * files on different devices.
 */
const sorted = (packages: readonly string[]) => [...new Set(packages)].sort();

export const AppListContribution = {
  fileName: ({ region, mode }: AppListContribution): string => `korvane-apps-${region}-${mode}.json`,

  encode(contribution: AppListContribution): string {
    const { region, mode, names, app, os, createdAt } = contribution;
    const addedPkgs = sorted(contribution.addedPkgs);
    const removedPkgs = sorted(contribution.removedPkgs);
    // `flatMap` drops a package by returning an empty array. A name that is absent, blank or equal
    // to the package name tells nothing and stays out.
    const known = [...addedPkgs, ...removedPkgs].flatMap((pkgName) => {
      const name = names.get(pkgName);
      return name?.trim() && name !== pkgName ? [[pkgName, name.trim()]] : [];
    });
    const file = { kind: "korvane-app-list", version: 1, region, mode, addedPkgs, removedPkgs };
    // `JSON.stringify` writes the date as an ISO string in UTC: 03:04:05+01:00 becomes
    // 02:04:05.000Z.
    return JSON.stringify({ ...file, names: Object.fromEntries(known), app, os, createdAt }, null, 2);
  },

  /** Goes along with the file as a message. */
  caption({ region, mode, addedPkgs, removedPkgs, app, os }: AppListContribution): string {
    const counts = { added: new Set(addedPkgs).size, removed: new Set(removedPkgs).size };
    return [
      `#apps App list for auto selection: ${region} · ${mode}`,
      Object.entries(counts)
        .filter(([, count]) => count > 0)
        .map(([change, count]) => `${count} ${change}`)
        .join(" · "),
      `Korvane ${app.version} (${app.build}) · ${os.name} ${os.version}`,
    ].join("\n");
  },
};
