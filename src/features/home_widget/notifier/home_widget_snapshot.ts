import { directionOf } from "../../../core/localization/app_locale.ts";
import type { Translations } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { asyncData } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { obscureIp } from "../../../core/utils/addresses/obscure_ip.ts";
import { ByteFormatter } from "../../../core/utils/format/byte_formatter.ts";
import { ChainMode } from "../../../singbox/model/chain_mode.ts";
import { groupDisplayName } from "../../../singbox/model/outbound_tags.ts";
import { chainModeOptions } from "../../chain/notifier/turn_on_chain.ts";
import { runningChainModeProvider, runningChainStatusProvider } from "../../connection/data/running_options.ts";
import { connectionLook, type EclipseLook } from "../../connection/model/connection_look.ts";
import {
  type ConnectionStatus,
  Disconnected,
  HotReloading,
  NotResponding,
} from "../../connection/model/connection_status.ts";
import { connectionHealthProvider } from "../../connection/notifier/connection_health.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { remainingText } from "../../profile/model/remaining_text.ts";
import { SubscriptionInfo } from "../../profile/model/subscription_info.ts";
import { profilesNotifierProvider } from "../../profile/notifier/profiles_notifier.ts";
import { updateProfileNotifierProvider } from "../../profile/notifier/update_profile_notifier.ts";
import type { StepStatus } from "../../proxy/model/active_proxy_card_data.ts";
import { OutboundInfoCard, splitScannerEndpoint } from "../../proxy/model/outbound_info_card.ts";
import { flagOf } from "../../proxy/model/tag_labels.ts";
import { activeProxyCardProvider } from "../../proxy/notifier/active_proxy_card.ts";
import { activeProxyNotifierProvider } from "../../proxy/notifier/active_proxy_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { widgetLabels } from "../model/widget_labels.ts";
import { quickToggleOn, quickToggles } from "./quick_toggle.ts";

const statusNames: Readonly<Record<EclipseLook, string>> = {
  loading: "off",
  idle: "off",
  error: "off",
  starting: "connecting",
  waiting: "waiting",
  broken: "error",
  connected: "on",
  stopping: "disconnecting",
};

const startsWithFlag = /^\p{Regional_Indicator}/u;

const hopStates: Readonly<Record<StepStatus, string | undefined>> = {
  connected: "on",
  failed: "failed",
  connecting: "connecting",
  slow: "connecting",
  waiting: undefined,
};

const mostProfiles = 30;

/**
 * All that the home-screen widget shows, as JSON; none before the texts are loaded. What doesn't hold is left out. Each
 * part watches no more than it tells, since the core sends news every second.
 */
export const homeWidgetSnapshotProvider = provider((ref): string | null => {
  const t = ref.watch(translationsProvider, ({ value }) => value);
  if (!t) return null;
  const status = ref.watch(connectionNotifierProvider, ({ value }) => value) ?? new Disconnected();
  const isRunning = status.isRunning && !(status instanceof NotResponding);
  const { locale } = t.$meta;
  return JSON.stringify({
    ...statusParts(ref, t, status),
    ping: isRunning ? ref.watch(activeProxyNotifierProvider, ({ value }) => value?.urlTestDelay ?? 0) : undefined,
    ...profileParts(ref),
    toggles: Object.fromEntries(quickToggles.map((toggle) => [toggle, ref.watch(quickToggleOn(toggle))])),
    ...(isRunning && proxyParts(ref, t)),
    ...subscriptionParts(ref, t),
    ...chainParts(ref, t, isRunning),
    rtl: directionOf(locale) === "rtl" || undefined,
    fa: locale === "fa" || undefined,
    l: widgetLabels(t, ref.watch(ConfigOptions.defaultProxy)),
  });
});

/** The widget says what the connect button says, but for a failed connect, which it can't explain. */
function statusParts(ref: Ref, t: Translations, status: ConnectionStatus) {
  const { look, statusLine } = ref.watch(connectionHealthProvider, (health) =>
    connectionLook(asyncData(status), health, t),
  );
  return {
    status: status instanceof HotReloading ? "connecting" : statusNames[look],
    statusText: look === "error" ? status.present(t) : statusLine,
  };
}

function profileParts(ref: Ref) {
  const active = ref.watch(
    activeProfileProvider,
    ({ value }) => value && { id: value.id, name: value.name, type: value.type },
  );
  const isRemote = active?.type === "remote";
  return {
    profile: active?.name,
    profileId: active?.id,
    remote: isRemote || undefined,
    updating:
      (isRemote && ref.watch(updateProfileNotifierProvider(active.id), ({ kind }) => kind === "loading")) || undefined,
    profiles: ref.watch(profilesNotifierProvider, ({ value = [] }) =>
      value.slice(0, mostProfiles).map(({ id, name }) => ({ id, name })),
    ),
  };
}

function proxyParts(ref: Ref, t: Translations) {
  const goal = ref.watch(ConfigOptions.defaultProxy);
  return ref.watch(activeProxyCardProvider, (card) => {
    if (!card) return {};
    const { server, name } = card;
    const type = OutboundInfoCard.typeWithoutStatus(server);
    const scanned = splitScannerEndpoint(type);
    return {
      proxy: server.tagDisplay,
      group: name === "balance" ? widgetLabels(t, goal).g_balance : name && groupDisplayName(name, t),
      type: (scanned ? scanned.before : type) || undefined,
      flag: startsWithFlag.test(server.tagDisplay) ? undefined : flagOf(server.ipinfo?.countryCode ?? ""),
      insecure: server.insecureReason !== "" || undefined,
    };
  });
}

function subscriptionParts(ref: Ref, t: Translations) {
  const info = ref.watch(activeProfileProvider, ({ value }) => (value?.type === "remote" ? value.subInfo : null));
  if (!info) return {};
  const { upload, download, total } = info;
  const isUnlimited = ByteFormatter.isInfinitSize(total);
  const remaining = remainingText(t, info);
  return {
    usage: total > 0 && !isUnlimited ? Math.round(SubscriptionInfo.ratio(info) * 1000) / 1000 : undefined,
    usageText: isUnlimited ? "∞" : ByteFormatter.sizeOf(upload + download, total),
    remainText: remaining.text,
    subWarn: remaining.isOver || undefined,
  };
}

/** The hop that runs; while nothing runs, the one that the user has turned on. */
function chainParts(ref: Ref, t: Translations, isRunning: boolean) {
  const type = ref.watch(isRunning ? runningChainStatusProvider : ConfigOptions.chainStatus);
  if (type === "off") return {};
  const name = t.pages.settings.chain.levels[type].title;
  const parts = {
    chain: type === "unblocker" ? "unblocker" : "extra",
    chainName: name,
    chainText: `${name} · ${ChainMode.present(ref.watch(isRunning ? runningChainModeProvider : chainModeOptions[type]), t)}`,
  };
  if (!isRunning) return { ...parts, chainState: "off" };
  return ref.watch(activeProxyCardProvider, (card) => {
    const { ip, countryCode = "" } = card?.hop?.ipinfo ?? {};
    return {
      ...parts,
      chainIp: ip ? obscureIp(ip) : undefined,
      chainFlag: flagOf(countryCode),
      chainState: (card?.hopStep && hopStates[card.hopStep]) ?? "waiting",
    };
  });
}
