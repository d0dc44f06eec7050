import type { ProviderContainer } from "../../../core/state/container.ts";
import type { AnyProvider } from "../../../core/state/provider.ts";
import { foregroundProfilesUpdateNotifierProvider } from "../../profile/notifier/foreground_profiles_update_notifier.ts";

/** What works as long as the app runs, whatever the user looks at. */
const services: readonly AnyProvider[] = [foregroundProfilesUpdateNotifierProvider];

/** Returns what ends them. */
export function keepServices(app: ProviderContainer): () => void {
  const ends = services.map((service) => app.listen(service, () => {}));
  return () => {
    for (const end of ends) end();
  };
}
