import { refusedWriteNoticeProvider } from "../../../core/notification/refused_write_notice.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import type { AnyProvider } from "../../../core/state/provider.ts";
import { appBasedRoutingProvider } from "../../app_based_routing/notifier/app_based_routing.ts";
import { storePromptProvider, updateCheckPromptProvider } from "../../app_update/notifier/update_prompts.ts";
import { chainProfileNotifierProvider } from "../../chain/notifier/chain_profile_notifier.ts";
import { storeReviewProvider } from "../../connection/notifier/store_review.ts";
import { crashReportNotifierProvider } from "../../crash_report/notifier/crash_report_notifier.ts";
import { homeWidgetSyncProvider } from "../../home_widget/notifier/home_widget_sync.ts";
import { localProxyPromptProvider } from "../../local_proxy/notifier/local_proxy_prompt.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { foregroundProfilesUpdateNotifierProvider } from "../../profile/notifier/foreground_profiles_update_notifier.ts";
import { openedProfileFilesProvider } from "../../profile/notifier/opened_profile_files.ts";
import { ovpnPromptProvider } from "../../profile/notifier/ovpn_prompt.ts";
import { selectedServerKeeperProvider } from "../../profile/notifier/selected_server_keeper.ts";
import { deepSearchPromptProvider } from "../../proxy/notifier/deep_search_prompt.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { configOptionNotifierProvider } from "../../settings/notifier/config_option_notifier.ts";

/** What works as long as the app runs, whatever the user looks at. */
const services: readonly AnyProvider[] = [
  refusedWriteNoticeProvider,
  ConfigOptions.allowConnectionFromLan, // turns itself off if its password got lost
  foregroundProfilesUpdateNotifierProvider,
  configOptionNotifierProvider,
  chainProfileNotifierProvider("extraSecurity"),
  chainProfileNotifierProvider("unblocker"),
  localProxyPromptProvider,
  storeReviewProvider,
  deepSearchPromptProvider,
  ovpnPromptProvider,
  selectedServerKeeperProvider,
  openedProfileFilesProvider,
  appBasedRoutingProvider,
  homeWidgetSyncProvider,
  traceSessionProvider,
  crashReportNotifierProvider,
  updateCheckPromptProvider,
  storePromptProvider,
];

/** Returns what ends them. */
export function keepServices(app: ProviderContainer): () => void {
  const ends = services.map((service) => app.listen(service, () => {}));
  return () => {
    for (const end of ends) end();
  };
}
