import { createRoot } from "react-dom/client";
import { App } from "../../features/app/widget/app.tsx";
import { appCrashStore } from "../crash/app_crash_store.ts";
import { routePages } from "../router/route_pages.tsx";
import type { ProviderContainer } from "../state/container.ts";
import { ProviderScope } from "../state/react.tsx";
import { NativeSplash } from "../widget/native_splash.ts";
import { runSteps } from "./run_steps.ts";
import { askAhead, startUpSteps } from "./start_up_steps.ts";

/** Prepares what every page needs, then shows the app. When that fails, the splash screen stays. */
export async function lazyBootstrap(container: ProviderContainer, root: HTMLElement): Promise<void> {
  // With its view at hand, the home page is drawn in one go with the navigation. A failed load is tried again there.
  routePages.home.load().catch(() => {});
  askAhead(container);
  try {
    await runSteps(container, startUpSteps);
  } catch (error) {
    appCrashStore.record(error);
    return;
  }
  createRoot(root).render(
    <ProviderScope container={container}>
      <App />
    </ProviderScope>,
  );
  setTimeout(NativeSplash.remove, 5000); // the router has done so before, unless it found no page
}
