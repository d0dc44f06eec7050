/** The provider's own time, as "2025-04-01T09:00:00.000Z" without meaning the zone. */
export const inJapan = (date: Date) => new Date(date.getTime() + 9 * 3_600_000).toISOString();
