import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { provider } from "../../../core/state/provider.ts";
import { publishedLists } from "../../app_based_routing/notifier/app_based_routing.ts";

/** Which apps custom routing lets out, as a text; null if every app goes through the VPN anyway. */
export const appsAroundVpnProvider = provider((ref): string | null => {
  const mode = ref.watch(Preferences.perAppProxyMode);
  const { length } = ref.watch(publishedLists[mode]);
  if (!ref.watch(Preferences.perAppProxyEnabled) || length === 0) return null;
  const t = ref.watch(translationsProvider, ({ value }) => value ?? english);
  const { title, apps } = t.pages.settings.routing.appBasedRouting;
  return `${title} · ${AppProxyMode.present(mode, t)}: ${length} ${apps({ n: length })}`;
});
