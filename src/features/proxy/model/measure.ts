/*
 * Turns the raw test results of an outbound into a `Measure`, which says whether there is a value
 * to show and how. `delayOf` and `speedOf` share that type, so a view can treat delays and speeds
 * alike.
 */
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { isValidDelay } from "./outbound_info_card.ts";
import { delayColor, formatMbps, type MeasureColor, uploadSpeedColor } from "./speed_text.ts";

/** What a test measured; a stale value is from an earlier run of the core. */
export type Measure =
  | { readonly kind: "value"; readonly text: string; readonly color: MeasureColor; readonly isStale: boolean }
  | { readonly kind: "none" | "failed" | "testing" | "queued" };

/**
 * True for speeds alone, as `delayOf` yields neither of these kinds.
 */
export const isBusy = ({ kind }: Measure): boolean => kind === "testing" || kind === "queued";

export function delayOf({ urlTestDelay, sortDelay }: OutboundInfo): Measure {
  // An earlier delay counts only while this run has none: 0 now and 80 before gives a stale "80".
  const isStale = urlTestDelay === 0 && sortDelay > 0;
  const delay = isStale ? sortDelay : urlTestDelay;
  if (isValidDelay(delay)) return { kind: "value", text: String(delay), color: delayColor(delay), isStale };
  // An unusable delay from an earlier run is shown as none; 65,535 measured in this run is a
  // failure.
  return { kind: delay === 0 || isStale ? "none" : "failed" };
}

export function speedOf(outbound: OutboundInfo, direction: "upload" | "download"): Measure {
  const speed = outbound[`${direction}Speed`];
  // Testing and queued come before the speed is looked at, so an old result is hidden while a new
  // one is under way.
  if (outbound[`${direction}Testing`]) return { kind: "testing" };
  if (outbound[`${direction}Queued`]) return { kind: "queued" };
  // Speeds are `bigint`: below zero marks a failed test, zero that there is no result.
  if (speed <= 0n) return { kind: speed < 0n ? "failed" : "none" };
  const isStale = outbound[`${direction}SpeedCached`];
  return { kind: "value", text: formatMbps(speed), color: uploadSpeedColor(speed), isStale };
}
