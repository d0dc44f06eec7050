/** "0:00:02.000000" for two seconds. */
export function durationText(milliseconds: number): string {
  const microseconds = Math.round(Math.max(0, milliseconds || 0) * 1000);
  const seconds = Math.trunc(microseconds / 1_000_000);
  const parts = [Math.trunc(seconds / 3600), pad(Math.trunc(seconds / 60) % 60), pad(seconds % 60)];
  return `${parts.join(":")}.${pad(microseconds % 1_000_000, 6)}`;
}

function pad(value: number, length = 2): string {
  return String(value).padStart(length, "0");
}
