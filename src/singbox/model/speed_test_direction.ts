/**
 * The type below is derived from this array, so a new direction is added here alone.
 */
export const speedTestDirections = ["download", "upload", "both"] as const;

export type SpeedTestDirection = (typeof speedTestDirections)[number];
