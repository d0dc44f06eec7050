/*
 * Plays the connection of one additional hop. It shows the hop as connecting, waits, and then
 * updates that same object to ready or failed, as the active scenario says. An aborted signal or
 * the slow scenario leaves it connecting.
 */
import { create } from "@bufbuild/protobuf";
import { IpInfoSchema, OutboundInfoSchema, Status } from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import { isObject } from "../content/configuration.ts";
import type { Scenarios } from "../scenarios.ts";
import { inventedFacts } from "./invented_facts.ts";
import { noAnswer, type Outbounds } from "./outbounds.ts";

/** Connects the extra hop that the options ask for. */
export async function connectHop(
  outbounds: Outbounds,
  settings: Readonly<Record<string, unknown>>,
  scenarios: Scenarios,
  signal: AbortSignal,
) {
  const position = settings["chain-status"];
  if (position !== "extra_security" && position !== "unblocker") return outbounds.showHop(undefined);
  // Each position has its own options under a dashed key: "extra_security" reads
  // settings["extra-security"], while "unblocker" has nothing to replace.
  const options = settings[position.replace("_", "-")];
  const type = isObject(options) && options.mode === "psiphon" ? "Psiphon" : "WARP";
  const hop = create(OutboundInfoSchema, {
    tag: `${type} § ${position}`,
    tagDisplay: type,
    type,
    status: Status.CONNECTING,
    isSecure: true,
    isVisible: true,
  });
  outbounds.showHop(hop);
  await scenarios.wait(2000, signal);
  if (signal.aborted || scenarios.has("hop-slow")) return;
  if (scenarios.has("hop-failed")) outbounds.update(hop, { status: Status.FAILED, error: "no endpoint answers" });
  else if (scenarios.has("hop-no-reply")) outbounds.update(hop, { status: Status.READY, urlTestDelay: noAnswer });
  else {
    // The facts depend on the type alone, so every WARP hop shows the same exit address.
    const ipinfo = create(IpInfoSchema, inventedFacts(type).exit);
    outbounds.update(hop, { status: Status.READY, urlTestDelay: 95, ipinfo });
  }
}
