/**
 * Turns measured speeds and delays into short text and a color for how good they are. Speeds pass
 * through one conversion from bytes to megabits, so their text and color rest on the same figure.
 */
const mbps = (bytesPerSecond: bigint) => (Number(bytesPerSecond) * 8) / 1_000_000;

/** A measured speed in megabits per second, without the unit. */
export function formatMbps(bytesPerSecond: bigint): string {
  const speed = mbps(bytesPerSecond);
  if (speed >= 10) return String(Math.round(speed));
  return speed.toFixed(speed < 1 ? 3 : 1);
}

export type MeasureColor = "success" | "warning" | "error";

export function uploadSpeedColor(bytesPerSecond: bigint): MeasureColor {
  const speed = mbps(bytesPerSecond);
  if (speed >= 10) return "success";
  return speed >= 2 ? "warning" : "error";
}

/**
 * Lower is better here: 799 is a success, 800 a warning and 1500 an error.
 */
export function delayColor(milliseconds: number): MeasureColor {
  if (milliseconds < 800) return "success";
  return milliseconds < 1500 ? "warning" : "error";
}
