import { appLocales } from "../localization/app_locale.ts";
import type { Translations } from "../localization/translations.ts";

export const DateTimeFormatter = {
  /** In the language of the texts: "Jan 2, 2025 15:04". */
  format(date: Date, t: Translations): string {
    if (Number.isNaN(date.getTime())) return "";
    const languages = [appLocales[t.$meta.locale].languageTag, "en"];
    const day = new Intl.DateTimeFormat(languages, { dateStyle: "medium" }).format(date);
    const time = new Intl.DateTimeFormat(languages, { hour: "2-digit", minute: "2-digit", hourCycle: "h23" });
    const digits = time.formatToParts(date).filter((part) => part.type === "hour" || part.type === "minute");
    return `${day} ${digits.map((part) => part.value).join(":")}`;
  },
};
