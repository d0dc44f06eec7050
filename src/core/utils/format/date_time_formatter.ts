import { appLocales } from "../../localization/app_locale.ts";
import type { Translations } from "../../localization/translations.ts";

const languagesOf = (t: Translations) => [appLocales[t.$meta.locale].languageTag, "en"];

export const DateTimeFormatter = {
  /** In the language of the texts: "Jan 2, 2025 15:04". */
  format(date: Date, t: Translations): string {
    if (Number.isNaN(date.getTime())) return "";
    const time = new Intl.DateTimeFormat(languagesOf(t), { hour: "2-digit", minute: "2-digit", hourCycle: "h23" });
    const digits = time.formatToParts(date).filter((part) => part.type === "hour" || part.type === "minute");
    return `${DateTimeFormatter.formatDay(date, t)} ${digits.map((part) => part.value).join(":")}`;
  },

  /** The day alone. */
  formatDay: (date: Date, t: Translations): string =>
    new Intl.DateTimeFormat(languagesOf(t), { dateStyle: "medium" }).format(date),
};
