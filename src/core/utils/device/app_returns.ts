import { Notifier } from "../../state/notifier.ts";
import { notifierProvider } from "../../state/provider.ts";
import { appLifecycleProvider } from "./app_lifecycle.ts";

class AppReturns extends Notifier<number> {
  build(): number {
    let wasPaused = false;
    this.ref.listen(appLifecycleProvider, (_, { value }) => {
      if (value === "paused") wasPaused = true;
      if (value !== "resumed" || !wasPaused) return;
      wasPaused = false;
      this.state++;
    });
    return 0;
  }
}

/** How often the app came back from the background. Who watches it looks again at what may have changed meanwhile. */
export const appReturnsProvider = notifierProvider(() => new AppReturns());
