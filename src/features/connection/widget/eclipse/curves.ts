import { decomposeColor } from "@mui/material/styles";

export const turn = 2 * Math.PI;

const clamp = (value: number) => Math.min(1, Math.max(0, value));

export const easeOut = (way: number) => 1 - (1 - clamp(way)) ** 3;
export const easeInOut = (way: number) => (way < 0.5 ? 4 * clamp(way) ** 3 : 1 - 4 * clamp(1 - way) ** 3);

/** From 0 to 1 within about half a second, overshooting on the way. */
export const spring = (seconds: number) => (seconds > 0 ? 1 - Math.exp(-6 * seconds) * Math.cos(9 * seconds) : 0);

/** From 0 to 1 and back, once in each cycle. */
export const swell = (cycles: number) => 0.5 - 0.5 * Math.cos(turn * cycles);

/** How far the present period is. Unlike `%`, it also counts forwards before 0. */
export const within = (period: number, seconds: number) => seconds - period * Math.floor(seconds / period);

/** The colour that lies that far on the way from one to the other. */
export function blend(from: string, to: string, way: number): string {
  const [start, end] = [decomposeColor(from).values, decomposeColor(to).values];
  const channel = (index: 0 | 1 | 2) => Math.round(start[index] + (end[index] - start[index]) * clamp(way));
  return `rgb(${channel(0)}, ${channel(1)}, ${channel(2)})`;
}
