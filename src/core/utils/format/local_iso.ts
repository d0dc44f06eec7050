/** Local time without a zone: "2025-01-02T15:04:05.000". */
export function toLocalIso(date: Date): string {
  const local = new Date(date.getTime() - date.getTimezoneOffset() * 60_000);
  return Number.isNaN(local.getTime()) ? "" : local.toISOString().slice(0, -1);
}

/** A text without a zone is local time; none for what is no date. */
export function parseIso(text: string): Date | null {
  const parts = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d(?::\d\d(?:\.\d+)?)?)(Z|[+-]\d\d:\d\d)?)?$/.exec(text);
  if (!parts) return null;
  const [, day, time = "00:00", zone = ""] = parts;
  const date = new Date(`${day}T${time}${zone}`);
  // JavaScript takes 31 February for 3 March.
  const isDay = new Date(`${day}T00:00Z`).getUTCDate() === Number(day?.slice(8));
  return isDay && !Number.isNaN(date.getTime()) ? date : null;
}
