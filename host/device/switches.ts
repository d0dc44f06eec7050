import { BehaviorSubject, distinctUntilChanged, map, type Observable } from "rxjs";
import type { AppLifecycle, BatteryState } from "../../src/core/platform/device.ts";

export interface SwitchValues {
  readonly foldable: boolean;
  readonly television: boolean;
  readonly osVersion: string;
  /** The app takes its colours from this one, such as "#1b6d2f", when it is loaded. */
  readonly accentColor: string | null;
  /** What the user prefers, best first. */
  readonly locales: readonly string[];
  readonly timeZone: string;
  /** Two letters, as the mobile network and the SIM card report them. */
  readonly networkCountry: string | null;
  readonly simCountry: string | null;
  readonly battery: BatteryState | null;
  readonly ignoringBatteryOptimizations: boolean;
  /** Null while the device reports nothing, so that the page goes by its own visibility. */
  readonly lifecycle: AppLifecycle | null;
  readonly clipboard: string | null;
  /** The version of the app that the store has. */
  readonly storeVersion: string | null;
  /** Whether the user goes along when asked for an app to open, a place to save, an exemption. */
  readonly userAgrees: boolean;
}

/** What kind of device this is, and how it is doing. */
export class Switches {
  readonly #values = new BehaviorSubject<SwitchValues>({
    foldable: false,
    television: false,
    osVersion: "14",
    accentColor: null,
    locales: ["en-US"],
    timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    networkCountry: null,
    simCountry: null,
    battery: { level: 80, discharging: true },
    ignoringBatteryOptimizations: false,
    lifecycle: null,
    clipboard: null,
    storeVersion: null,
    userAgrees: true,
  });

  get now() {
    return this.#values.value;
  }

  turn(change: Partial<SwitchValues>) {
    this.#values.next({ ...this.now, ...change });
  }

  watch<Name extends keyof SwitchValues>(name: Name): Observable<SwitchValues[Name]> {
    return this.#values.pipe(
      map((values) => values[name]),
      distinctUntilChanged(),
    );
  }
}
