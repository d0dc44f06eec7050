import { type ReactNode, useEffect } from "react";
import { onErrorResumeNext } from "rxjs";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { useContainer } from "../../../core/state/react.tsx";

/** Listens to the window and to its tray icon. The code that acts is loaded with the first event, so never on a phone. */
export function WindowWrapper({ children }: { children: ReactNode }) {
  const app = useContainer();
  useEffect(() => {
    const { desktop } = app.read(platformProvider);
    // A device without a desktop answers with an error.
    const ofWindow = onErrorResumeNext(desktop.windowEvents()).subscribe(async (event) => {
      const { windowListenerProvider } = await import("../../window/notifier/window_listener.ts");
      await app.read(windowListenerProvider).onWindowEvent(event);
    });
    const ofTray = onErrorResumeNext(desktop.trayEvents()).subscribe(async (event) => {
      const { systemTrayNotifierProvider } = await import("../../system_tray/notifier/system_tray_notifier.ts");
      await app.read(systemTrayNotifierProvider.notifier).onTrayEvent(event);
    });
    return () => {
      ofWindow.unsubscribe();
      ofTray.unsubscribe();
    };
  }, [app]);
  return children;
}
