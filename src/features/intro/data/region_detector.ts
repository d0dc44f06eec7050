import type { RegionLocale } from "../../../core/localization/region.ts";

/** What a device tells without being asked where it is. */
interface DeviceHints {
  readonly timeZone: string;
  /** Minutes east of Greenwich. */
  readonly offset: number;
  /** Such as "pt-BR" or "fa_IR". */
  readonly locale: string;
}

interface Country extends RegionLocale {
  /** Names of its time zones, also those that systems other than Android have. */
  readonly zones: string;
  /** For a device whose time zone says no more than the time. */
  readonly offsets: readonly number[];
}

/** The countries whose users need settings of their own. */
const countries: Readonly<Record<string, Country>> = {
  IR: { region: "ir", locale: "fa", offsets: [], zones: "tehran|iran|irst|irdt" },
  AF: { region: "af", locale: "fa", offsets: [], zones: "kabul|afghanistan|aft" },
  TR: { region: "tr", locale: "tr", offsets: [180], zones: "istanbul|turkey|trt" },
  CN: {
    region: "cn",
    locale: "zhCn",
    offsets: [480],
    zones: "shanghai|chongqing|urumqi|harbin|china|beijing",
  },
  RU: {
    region: "ru",
    locale: "ru",
    offsets: [120, 180, 240, 300, 360, 420, 480, 540, 600, 660, 720],
    zones: [
      "russia|moscow|kaliningrad|samara|yekaterinburg|ekaterinburg|omsk|novosibirsk|barnaul|tomsk|krasnoyarsk|irkutsk",
      "chita|yakutsk|vladivostok|magadan|sakhalin|kamchatka|anadyr|volgograd|saratov|astrakhan|altai|transbaikal",
      "n\\. central asia|north asia|msk|yekt|omst|krat|irkt|yakt|vlat|magt|pett|sakt|sret",
    ].join("|"),
  },
  BR: {
    region: "br",
    locale: "ptBr",
    offsets: [-120, -180, -240, -300],
    zones: [
      "sao_paulo|fortaleza|recife|manaus|belem|cuiaba|bahia|rio_branco|noronha|porto_velho|campo_grande",
      "brazil|brasilia|e\\. south america|central brazilian|tocantins|brt|brst",
    ].join("|"),
  },
};

export const RegionDetector = {
  /** The code of the country where the device seems to be; "US" for all that have no settings of their own. */
  detect({ timeZone, offset, locale }: DeviceHints): string {
    const zone = timeZone.trim().toLowerCase();
    const [language = "", ...subtags] = locale.split(/[_.-]/);
    const country = subtags.find((tag) => tag.length === 2)?.toUpperCase();
    if (offset === 210) return "IR";
    if (offset === 270) return country === "IR" ? "IR" : "AF";
    if (zone === "cst" && offset === 480) return "CN"; // elsewhere it is America's

    const codes = Object.keys(countries);
    const named = codes.find((code) => new RegExp(`\\b(?:${countries[code]?.zones})(?!_)`).test(zone));
    if (named) return named;
    const isHome = (code: string) =>
      country ? code === country : countries[code]?.locale.slice(0, 2) === language.toLowerCase();
    return codes.find((code) => countries[code]?.offsets.includes(offset) && isHome(code)) ?? "US";
  },

  /** What suits most users there; none for a country that has no settings of its own. */
  regionLocaleOf(code: string): RegionLocale | undefined {
    return Object.hasOwn(countries, code.toUpperCase()) ? countries[code.toUpperCase()] : undefined;
  },
};

/** How far a time zone's clocks are ahead now, in minutes; the device's own where the name isn't known. */
export function offsetOf(timeZone: string): number {
  const now = new Date();
  now.setMilliseconds(0);
  try {
    const there = now.toLocaleString("sv", { timeZone }); // "2025-07-01 12:30:00"
    return Math.trunc((Date.parse(`${there.replace(" ", "T")}Z`) - now.getTime()) / 60_000);
  } catch {
    return -now.getTimezoneOffset();
  }
}
