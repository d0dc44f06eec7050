import {
  type OutboundGroup,
  type OutboundGroupList,
  type OutboundInfo,
  Status,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { isValidDelay, OutboundInfoCard } from "./outbound_info_card.ts";

/** Waiting is for the other step, without which this one can't begin. */
export type StepStatus = "connecting" | "connected" | "waiting" | "slow" | "failed";

/** The way of the traffic: the proxy and, where the tunnel is chained, the hop before or behind it. */
export interface ActiveProxyCardData {
  readonly server: OutboundInfo;
  /** The group that has picked the server; none when the user did. */
  readonly name: string | undefined;
  readonly hop: OutboundInfo | undefined;
  readonly chainStatus: ChainStatus;
  readonly chainMode: ChainMode;
  readonly serverStep: StepStatus;
  /** None without a chain. Whatever tells of the hop follows this judgement. */
  readonly hopStep: StepStatus | undefined;
  /** Of the main group. */
  readonly groupTag: string;
  /** The user's pick is dead, and the fastest proxy is not. */
  readonly canSwitchToLowest: boolean;
}

/** So many milliseconds a hop may be connecting before it is called slow or failed. */
export const hopSlowAfter = 15_000;
export const hopFailedAfter = 60_000;

export const ActiveProxyCardData = {
  /** None while the core has no proxy. */
  from(
    { items, chainHop }: OutboundGroupList,
    chainStatus: ChainStatus,
    chainMode: ChainMode,
  ): ActiveProxyCardData | null {
    const [main] = items;
    const member = main?.items[0];
    if (!main || !member) return null;
    const server = currentMember(items, member.tag) ?? member;
    const hop = chainStatus === "off" ? undefined : chainHop;
    let serverStep = serverStatusOf(server);
    let hopStep = chainStatus === "off" ? undefined : hopStatusOf(hop);
    if (chainStatus === "extraSecurity" && serverStep !== "connected") hopStep = "waiting";
    if (chainStatus === "unblocker" && hopStep !== "connected") serverStep = "waiting";
    const fastest = currentMember(items, "lowest");
    return {
      server,
      name: member.isGroup ? OutboundInfoCard.name(member) : undefined,
      hop,
      chainStatus,
      chainMode,
      serverStep,
      hopStep,
      groupTag: main.tag,
      canSwitchToLowest:
        serverStep === "failed" && !member.isGroup && main.selectable && isValidDelay(fastest?.urlTestDelay ?? 0),
    };
  },

  /** What to say of a hop that has been connecting for so many milliseconds. */
  hopWaited(data: ActiveProxyCardData, elapsed: number): ActiveProxyCardData {
    if (data.hopStep !== "connecting" || elapsed < hopSlowAfter) return data;
    return { ...data, hopStep: elapsed < hopFailedAfter ? "slow" : "failed" };
  },
};

/** Of the group with that tag. */
export const currentMember = (groups: readonly OutboundGroup[], tag: string): OutboundInfo | undefined =>
  groups.find((group) => group.tag === tag)?.items[0];

function serverStatusOf({ urlTestDelay }: OutboundInfo): StepStatus {
  if (isValidDelay(urlTestDelay)) return "connected";
  return urlTestDelay === 0 ? "connecting" : "failed";
}

function hopStatusOf(hop: OutboundInfo | undefined): StepStatus {
  if (hop?.status === Status.FAILED) return "failed";
  if (hop?.status !== Status.READY) return "connecting";
  // A hop that is up counts as connected until a test of it fails: the core may never test it.
  return hop.urlTestDelay === 0 || isValidDelay(hop.urlTestDelay) ? "connected" : "failed";
}
