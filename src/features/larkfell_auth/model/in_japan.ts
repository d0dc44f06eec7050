/** A date by the provider's own clock: "2025-04-01" and "09:00". */
export function inJapan(date: Date) {
  const text = new Date(date.getTime() + 9 * 3_600_000).toISOString();
  const [day = "", time = ""] = text.replace(/^\+0/, "").split("T"); // a plan without an end may name the year 9999
  return { day, time: time.slice(0, 5) };
}
