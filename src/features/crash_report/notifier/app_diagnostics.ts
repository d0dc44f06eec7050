import { timestampDate } from "@bufbuild/protobuf/wkt";
import { firstSoon } from "../../../core/db/first_soon.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { redact } from "../../../core/logger/redact.ts";
import { releases } from "../../../core/model/app_info_entity.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { PreferenceValue } from "../../../core/platform/preference_store.ts";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { isIpv4 } from "../../../core/utils/addresses/ip_address.ts";
import { withTimeout } from "../../../core/utils/async/with_timeout.ts";
import { durationText } from "../../../core/utils/format/duration_text.ts";
import { readableOsVersion } from "../../../core/utils/format/readable_os_version.ts";
import { shorten } from "../../../core/utils/text/cut_text.ts";
import { callStream } from "../../../korvanecore/call_stream.ts";
import { type OutboundInfo, StatusSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { enumName, errorText } from "../../../korvanecore/rpc_texts.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileDataSourceProvider } from "../../profile/data/profile_dao.ts";
import { SubscriptionInfo } from "../../profile/model/subscription_info.ts";

/** Each of them may fail, or take too long, without taking the others along. */
const sections: Readonly<Record<string, (ref: Reader, proxyLimit: number) => unknown>> = {
  app,
  system,
  connection,
  profiles,
  core,
  proxies,
  network,
  settings,
};

/**
 * What the app knows about itself at this moment, as JSON for a problem report: no secrets, no addresses of its own. The
 * list of proxies is cut at about `proxyLimit` bytes.
 */
export async function collectAppDiagnostics(ref: Reader, proxyLimit: number): Promise<string> {
  const found: Record<string, unknown> = { collectedAt: new Date() };
  for (const [name, collect] of Object.entries(sections)) {
    const section = (async () => collect(ref, proxyLimit))();
    found[name] = await withTimeout(section, 5000, "took too long").catch((error) => ({ error: errorText(error) }));
  }
  return JSON.stringify(found, (_, value) => (typeof value === "string" ? forReport(value) : value), 2);
}

function forReport(value: string) {
  const text = redact(value, "secretsAndAddresses");
  return shorten(text, 4000, `… <${text.length} characters>`);
}

async function app(ref: Reader) {
  const { name, version, buildNumber, release, environment } = await ref.read(appInfoProvider.future);
  const { executable } = await ref.read(platformProvider).device.info();
  const build = { build: buildNumber, commit: "unknown", release: releases[release], environment };
  return { name, version, ...build, portable: false, executable };
}

async function system(ref: Reader) {
  const { device } = ref.read(platformProvider);
  const { operatingSystem, operatingSystemVersion, processors } = await device.info();
  return {
    os: operatingSystem,
    osVersion: readableOsVersion(operatingSystemVersion),
    webView: globalThis.navigator?.userAgent,
    processors,
    systemLocale: (await device.locales())[0],
    appLocale: ref.read(localePreferencesProvider),
  };
}

function connection(ref: Reader) {
  const { value, error } = ref.read(connectionNotifierProvider);
  const status = value ? String(value) : error ? `error: ${error}` : "loading";
  return { status, singleChannelCore: ref.read(korvaneCoreServiceProvider).coreInterface.isSingleChannel };
}

async function profiles(ref: Reader) {
  const count = await firstSoon(ref.read(profileDataSourceProvider).watchProfilesCount());
  const profile = await ref.read(activeProfileProvider.future);
  if (!profile) return { count, active: null };
  const { type, lastUpdate, populatedHeaders, userOverride } = profile;
  const remote = profile.type === "remote" && {
    updateInterval: profile.options && durationText(profile.options.updateInterval),
    ...(profile.subInfo && {
      subscription: { ...profile.subInfo, expired: SubscriptionInfo.isExpired(profile.subInfo) },
    }),
  };
  const headers = populatedHeaders && Object.keys(populatedHeaders); // their values may tell who the user is
  return { count, active: { type, lastUpdate, ...remote, headers, hasUserOverride: userOverride !== null } };
}

async function core(ref: Reader) {
  const { bgClient } = ref.read(korvaneCoreServiceProvider).coreInterface;
  const info = await bgClient.getSystemInfo({}, { timeoutMs: 3000 });
  return {
    memory: Number(info.memory),
    goroutines: info.goroutines,
    connectionsIn: info.connectionsIn,
    connectionsOut: info.connectionsOut,
    uplinkTotal: Number(info.uplinkTotal),
    downlinkTotal: Number(info.downlinkTotal),
  };
}

async function proxies(ref: Reader, limit: number) {
  const { bgClient } = ref.read(korvaneCoreServiceProvider).coreInterface;
  const { items: groups } = await firstSoon(
    callStream((signal) => bgClient.outboundsInfo({}, { signal, timeoutMs: 3000 })),
  );
  let size = 0;
  const fits = (outbound: object) => {
    size += new TextEncoder().encode(JSON.stringify(outbound, null, 10)).length; // indented as in the report
    return size <= limit;
  };
  // Most groups list the same proxies again, so the first one may take all the room.
  return groups.map(({ tag, type, selected, items: all }) => {
    const items = all.map(describe).filter(fits);
    return { tag, type, selected, items, leftOut: all.length - items.length || undefined };
  });
}

/** What is left out says nothing. */
const describe = (outbound: OutboundInfo) => ({
  tag: outbound.tag,
  type: outbound.type,
  status: enumName(StatusSchema, outbound.status),
  delay: outbound.urlTestDelay,
  testedAt: outbound.urlTestTime && timestampDate(outbound.urlTestTime),
  selected: outbound.isSelected || undefined,
  group: outbound.isGroup || undefined,
  exitCountry: outbound.ipinfo?.countryCode,
  detour: outbound.detour || undefined,
  uploadSpeed: Number(outbound.uploadSpeed) || undefined,
  downloadSpeed: Number(outbound.downloadSpeed) || undefined,
});

/** How many addresses of each kind there are, but none of them. */
async function network(ref: Reader) {
  const interfaces = await ref.read(platformProvider).device.networkInterfaces();
  return interfaces.map(({ name, addresses }) => {
    const ipv4 = addresses.filter(isIpv4).length;
    const ipv6LinkLocal = addresses.filter((address) => /^fe[89ab]/i.test(address)).length;
    return { name, ipv4, ipv6: addresses.length - ipv4 - ipv6LinkLocal, ipv6LinkLocal, loopback: false };
  });
}

function settings(ref: Reader) {
  const preferences = requireValue(ref.read(sharedPreferencesProvider));
  const open = preferences.keys().map((key) => {
    const value = preferences.get(key);
    return [key, isHidden.test(key) ? describeHidden(key, value) : value] as const;
  });
  const kept = preferences.keys("protected").map((key) => {
    return [key, describeHidden(key, preferences.get(key, "protected"))] as const;
  });
  return Object.fromEntries([...open, ...kept].sort(([a], [b]) => (a < b ? -1 : 1)));
}

const isHidden =
  /password|secret|license|token|email|pairing|clean-ip|report-draft|subscription_hwid|per_app_proxy_(?:include|exclude)_list/i;

/** Only whether there is something, and how much. */
function describeHidden(key: string, value: PreferenceValue | null): string | null {
  if (value === null) return null;
  const list = typeof value === "string" && key.endsWith("_list") ? value.split(";").filter(Boolean) : value;
  if (typeof list === "object") return `<${list.length} entries>`;
  return value === "" ? "<empty>" : "<set>";
}
