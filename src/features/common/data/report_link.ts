import { appLocales } from "../../../core/localization/app_locale.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { isAndroidTvProvider } from "../../../core/utils/device/is_android_tv.ts";

/** What the report bot is told about, by the letter that it knows. */
const reportTypes = { crash: "c", bug: "b", apps: "a", service: "s" } as const;
type TelegramReportType = keyof typeof reportTypes;

/** More than that, the messenger doesn't pass on. */
const longestParameter = 64;

/** What the bot learns at once, by its own short keys and in this order; an empty text is left out. */
interface Facts {
  readonly os: string;
  readonly ov: string;
  readonly v: string;
  readonly pm: string;
  readonly t: string;
  readonly sv: string;
  readonly l: string;
  readonly a: string;
}

/** Opens the report bot in the messenger; `service` is the id of the online service that a request is about. */
export async function telegramReportLinkFor(ref: Reader, type: TelegramReportType, service = ""): Promise<string> {
  const { buildNumber, release } = await ref.read(appInfoProvider.future);
  const { os, version } = await reportSystem(ref);
  const { architecture } = await ref.read(platformProvider).device.info();
  const { languageTag } = appLocales[ref.read(localePreferencesProvider)];
  return telegramReportLink({
    os,
    ov: version,
    v: buildNumber,
    pm: release === "googlePlay" ? "play" : "apk",
    t: reportTypes[type],
    sv: service,
    l: languageTag.split("-")[0] ?? "",
    a: architecture,
  });
}

/** The system as reports name it. */
export async function reportSystem(ref: Reader): Promise<{ readonly os: string; readonly version: string }> {
  const { channels } = ref.read(platformProvider);
  const version = await channels.invoke("com.korvane.app/platform", "os_version").catch(() => "");
  return { os: (await ref.read(isAndroidTvProvider.future)) ? "tv" : "android", version: String(version ?? "") };
}

export function telegramReportLink(facts: Facts): string {
  let start = "";
  for (const fewer of everFewer(facts)) {
    start = encode(fewer);
    if (start.length <= longestParameter) break;
  }
  return `${webAddresses.reportBot}?start=${start}`;
}

/** Leaves out what matters least, and then the next; a request matters for its service, a report for its system. */
function* everFewer(facts: Facts): Generator<Facts> {
  let left = facts;
  yield left;
  for (const key of facts.sv ? (["a", "l", "pm", "ov", "sv"] as const) : (["a", "l"] as const)) {
    left = { ...left, [key]: "" };
    yield left;
  }
  while (left.ov) {
    left = { ...left, ov: left.ov.slice(0, -1) };
    yield left;
  }
}

function encode(facts: Facts): string {
  const parts = Object.entries(facts)
    .map(([key, value]) => [key, value.replace(/[^\w.-]/g, "")])
    .filter(([, value]) => value)
    .map((part) => part.join("="));
  return btoa(parts.join(";")).replace(/\+/g, "-").replace(/\//g, "_").replace(/=/g, "");
}
