export const DateTimeFormatter = {
  /** The medium date of a language, given by its tag, and the time: "2 Jan 2025 15:04". */
  format(date: Date, language: string): string {
    if (Number.isNaN(date.getTime())) return "";
    const languages = [language, "en"];
    const day = new Intl.DateTimeFormat(languages, { dateStyle: "medium" }).format(date);
    const time = new Intl.DateTimeFormat(languages, { hour: "2-digit", minute: "2-digit", hourCycle: "h23" });
    const digits = time.formatToParts(date).filter((part) => part.type === "hour" || part.type === "minute");
    return `${day} ${digits.map((part) => part.value).join(":")}`;
  },
};
