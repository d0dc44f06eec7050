/*
 * Decides from the active scenarios whether a proxy fails its delay test, and what it shows then.
 * An empty object is a fault too, just one without details; only undefined means that the proxy
 * answers.
 */
import { type OutboundInfo, Status } from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import type { Scenarios } from "../scenarios.ts";
import type { Outbounds, RunProxy } from "./outbounds.ts";

/**
 * The bytes run 10, 17, 1E up to E9 (31 * 7 + 16 = 233), so each has two digits without padding.
 */
const fingerprint = Array.from({ length: 32 }, (_, index) => (index * 7 + 16).toString(16).toUpperCase()).join(":");

/** What a proxy that a scenario keeps from answering shows; none for one that answers. */
export function faultOf(
  proxy: RunProxy,
  outbounds: Outbounds,
  scenarios: Scenarios,
): Partial<OutboundInfo> | undefined {
  const first = proxy === outbounds.proxies[0];
  if (first) {
    const openVpn = { type: "OpenVPN", status: Status.FAILED };
    if (scenarios.has("openvpn-password")) return { ...openVpn, error: "authentication failed" };
    if (scenarios.has("openvpn-certificate")) return { ...openVpn, error: `peer-fingerprint ${fingerprint}` };
  }
  if (scenarios.has("no-answer")) return { deepSearchAvailable: first };
  // Only delays divisible by 8 answer: 120 does, 121 doesn't. The first delay is fixed by the tag,
  // so the same proxies answer each time.
  if (scenarios.has("few-answer") && proxy.facts.delay(0) % 8 > 0) return {};
  if (scenarios.has("picked-dead") && proxy === outbounds.pickedByHand) return {};
  return undefined;
}
