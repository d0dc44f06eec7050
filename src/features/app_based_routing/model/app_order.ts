import type { AppPackageInfo } from "../../../core/platform/device.ts";
import { checkboxValue } from "./pkg_flag.ts";

/** What is known of the apps in one mode, by their package names; an app that nobody selected has no flags. */
export type AppFlags = ReadonlyMap<string, number>;

/** Selected apps first, then those that are selected automatically, then those that the user turned off. */
export function inOrder(apps: readonly AppPackageInfo[], flags: AppFlags): readonly AppPackageInfo[] {
  const placeOf = ({ packageName }: AppPackageInfo) => {
    const own = flags.get(packageName);
    if (own === undefined) return 3;
    const isOn = checkboxValue(own);
    return isOn ? 0 : isOn === null ? 1 : 2;
  };
  return apps.toSorted((a, b) => placeOf(a) - placeOf(b));
}

/** Whether more has changed than a tap on one app does. */
export function differByMany(before: AppFlags, after: AppFlags): boolean {
  const packages = new Set([...before.keys(), ...after.keys()]);
  return [...packages].filter((packageName) => before.get(packageName) !== after.get(packageName)).length > 1;
}
