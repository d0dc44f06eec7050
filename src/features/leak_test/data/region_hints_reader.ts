/*
 * Gathers clues about the user's country from the mobile network, the SIM, the time zone, the
 * settings and the language, and brings them to one form: two small letters. A source that fails
 * or gives nothing usable drops out, so the list of hints may be empty. The time zone is also
 * returned as it came, even if no country was found for it.
 */
import type { Region } from "../../../core/localization/region.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import type { RegionHint, RegionHints, RegionSource } from "../model/region_hints.ts";
import zonesByCountry from "./time_zones.json";

const logger = infraLogger("RegionHintsReader");

/** Codes that countries had when some devices' languages were named. */
const formerCodes: Readonly<Record<string, string>> = { BU: "MM", DD: "DE", FX: "FR", TP: "TL", YD: "YE", ZR: "CD" };

/** Collects what the device and the settings tell about the user's country; never fails. */
export async function readRegionHints({ channels, device }: Platform, region: Region): Promise<RegionHints> {
  const answer = await channels.invoke("com.korvane.app/platform", "region_hints").catch((error: unknown) => {
    logger.debug("no region hints from the platform", error);
  });
  // After a failed call the answer is undefined, and all three values are then treated as missing.
  const { network_country, sim_country, time_zone } = answer ?? {};
  const timeZone = textOrNull(time_zone);
  const [locale = ""] = await device.locales().catch(() => []);
  const found: Readonly<Record<RegionSource, string | null | undefined>> = {
    network: textOrNull(network_country),
    sim: textOrNull(sim_country),
    timeZone: timeZone && countryOfTimeZone(timeZone),
    setting: region === "other" ? null : region,
    language: countryOfLocale(locale),
  };
  // Missing values become empty texts here, which the pattern below sorts out.
  const hints = Object.entries(found).map(([source, code]) => ({ source, code: code?.trim().toLowerCase() ?? "" }));
  return {
    hints: hints.filter(({ code }) => /^[a-z]{2}$/.test(code) && code !== "zz") as RegionHint[],
    timeZone,
  };
}

const textOrNull = (value: unknown) => (typeof value === "string" ? value : null);

function countryOfTimeZone(timeZone: string) {
  return Object.entries(zonesByCountry).find(([, zones]) => zones.split("|").includes(timeZone))?.[0];
}

/** The country in a tag such as "fa-IR", "zh_Hant_TW". */
function countryOfLocale(locale: string) {
  // The language itself is skipped. In "zh_Hant_TW" the script has four letters, so TW is found;
  // "fr-ZR" ends up as CD.
  const [, ...subtags] = locale.split(/[-_]/);
  const country = subtags.find((subtag) => subtag.length === 2)?.toUpperCase();
  return country && (formerCodes[country] ?? country);
}
