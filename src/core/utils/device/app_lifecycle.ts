import { combineLatest, fromEvent, map, startWith } from "rxjs";
import type { AppLifecycle } from "../../platform/device.ts";
import { platformProvider } from "../../platform/platform_provider.ts";
import { asyncProvider } from "../../state/provider.ts";

/** Whether the app is in front; the page's own visibility counts while the device reports nothing. */
export const appLifecycleProvider = asyncProvider((ref) => {
  const reported = ref.watch(platformProvider).device.lifecycle().pipe(startWith(null));
  const seen = fromEvent(document, "visibilitychange").pipe(
    startWith(null),
    map((): AppLifecycle => (document.visibilityState === "visible" ? "resumed" : "hidden")),
  );
  return combineLatest([reported, seen]).pipe(map(([state, ownState]) => state ?? ownState));
});
