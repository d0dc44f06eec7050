import { asyncProvider } from "../../../core/state/provider.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";

/** The key that providers encrypt their configurations with for this app; empty when the core has none. */
export const publicKeyProvider = asyncProvider(
  async (ref) => (await ref.watch(korvaneCoreServiceProvider).configInspect("")).publicKey,
  { disposeDelay: 0 },
);
