import { asyncProvider } from "../../../core/state/provider.ts";
import { isIp } from "../../../core/utils/addresses/ip_address.ts";
import { withTimeout } from "../../../core/utils/async/with_timeout.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";

/** Where others on the local network reach this device; null where there is no such network. */
export const lanAddressProvider = asyncProvider(
  async (ref): Promise<string | null> => {
    const asked = ref.read(korvaneCoreServiceProvider).getLANIP();
    const answer = await withTimeout(asked, 10_000, "the core doesn't answer").catch(() => null);
    const address = answer?.ok ? answer.value.ip : "";
    const isLoopback = address.startsWith("127.") || address === "::1";
    return isIp(address) && !isLoopback ? address : null;
  },
  { disposeDelay: 0 },
);
