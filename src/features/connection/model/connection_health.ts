import {
  type OutboundGroupList,
  type OutboundInfo,
  Status,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { currentMember, type StepStatus } from "../../proxy/model/active_proxy_card_data.ts";
import { isValidDelay } from "../../proxy/model/outbound_info_card.ts";
import { Connected, type ConnectionStatus, NoAvailableProxies } from "./connection_status.ts";

/** Blocked is a hop that could work, but for the proxy before it. */
export type HealthState = "ok" | "pending" | "failed" | "blocked";

/** How well the running tunnel carries traffic, and where it fails. */
export interface ConnectionHealth {
  readonly status: ConnectionStatus;
  /** Of the main group. */
  readonly groupTag: string | undefined;
  /** The main group's current member, which may be a group itself. */
  readonly selectedTag: string | undefined;
  /** The proxy that carries the traffic. */
  readonly picked: OutboundInfo | undefined;
  readonly fastest: OutboundInfo | undefined;
  readonly hop: OutboundInfo | undefined;
  readonly chain: ChainType | undefined;

  readonly pick: HealthState;
  readonly hopState: HealthState;
  /** The hop is up, but nothing comes through it. */
  readonly hopNoReply: boolean;
  readonly hopPending: boolean;
  /** Connected, but the traffic doesn't get through. */
  readonly degraded: boolean;
  readonly fastestState: HealthState;
  readonly pickedByHand: boolean;
}

export const ConnectionHealth = {
  /** `hopStep` is that of the active proxy card, which has none while the core has told of no proxy. */
  from(
    status: ConnectionStatus,
    { items, chainHop }: OutboundGroupList,
    chainStatus: ChainStatus,
    hopStep: StepStatus = "connecting",
  ): ConnectionHealth {
    const [main] = items;
    const member = main?.items[0];
    const picked = member?.isGroup ? (currentMember(items, member.tag) ?? member) : member;
    const fastest = currentMember(items, "lowest");
    const chain = chainStatus === "off" ? undefined : chainStatus;
    const hop = chain && chainHop;

    const isConnected = status instanceof Connected;
    const pick = ofDelay(picked?.urlTestDelay ?? 0);
    const hopState = chain ? hopStates[hopStep] : "ok";
    // A proxy behind the unblocker can't answer before the unblocker is up.
    const isPickDead = pick === "failed" && (chain !== "unblocker" || hopState === "ok");
    const degraded = isConnected && (isPickDead || hopState === "failed");
    const withoutFastest = status instanceof NoAvailableProxies ? "failed" : "pending";
    return {
      status,
      groupTag: main?.tag,
      selectedTag: member?.tag,
      picked,
      fastest,
      hop,
      chain,
      pick,
      hopState,
      hopNoReply: hop?.status === Status.READY && hopState === "failed",
      hopPending: isConnected && !degraded && hopState !== "ok",
      degraded,
      fastestState: fastest ? ofDelay(fastest.urlTestDelay) : isConnected ? "ok" : withoutFastest,
      pickedByHand: member !== undefined && member.tag !== "lowest",
    };
  },
};

function ofDelay(delay: number): HealthState {
  if (delay === 0) return "pending";
  return isValidDelay(delay) ? "ok" : "failed";
}

const hopStates: Readonly<Record<StepStatus, HealthState>> = {
  connected: "ok",
  connecting: "pending",
  slow: "pending",
  waiting: "blocked",
  failed: "failed",
};
