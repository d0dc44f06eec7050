import { provider } from "../../../core/state/provider.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { ConnectionHealth } from "../model/connection_health.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

/** None while the tunnel does not run, and before the core has told of its proxies. */
export const connectionHealthProvider = provider((ref): ConnectionHealth | null => {
  const status = ref.watch(connectionNotifierProvider, ({ value }) => value);
  if (!status?.isRunning) return null;
  const list = ref.watch(mainOutboundsNotifierProvider, ({ value }) => value);
  return list ? ConnectionHealth.from(status, list, ref.watch(ConfigOptions.chainStatus)) : null;
});
