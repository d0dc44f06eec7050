/** The days around the Persian new year, by the device's date. */
export const isNowruz = (now: Date): boolean => now.getMonth() === 2 && now.getDate() >= 19 && now.getDate() <= 23;
