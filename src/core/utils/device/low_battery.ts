import { catchError, map, of, switchMap, timer } from "rxjs";
import { platformProvider } from "../../platform/platform_provider.ts";
import { asyncProvider } from "../../state/provider.ts";
import { useWatch } from "../../state/react.tsx";

/** A device may report only that it charges or not, so the level is asked for every minute. */
export const lowBatteryProvider = asyncProvider(
  (ref) => {
    const { device } = ref.watch(platformProvider);
    return timer(0, 60_000).pipe(
      switchMap(() =>
        device.battery().pipe(
          map(({ level, discharging }) => discharging && level > 0 && level < 5),
          catchError(() => of(false)),
        ),
      ),
    );
  },
  { disposeDelay: 0 },
);

/** Whether the last few percent are running out: time to save power. */
export function useLowBattery(): boolean {
  return useWatch(lowBatteryProvider, (isLow) => isLow.value ?? false);
}
