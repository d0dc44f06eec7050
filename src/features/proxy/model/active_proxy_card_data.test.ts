/*
 * Checks the steps on the card of the active proxy together with the connection health derived
 * from them. Each row describes the user's pick, the chain and its hop; `groups` builds the core's
 * list from these. The same list goes to `ActiveProxyCardData.from` and then, with the resulting
 * hop step, to `ConnectionHealth.from`. Both results are joined into short phrases to compare.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import {
  OutboundGroupListSchema,
  type OutboundInfoSchema,
  Status,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { ConnectionHealth } from "../../connection/model/connection_health.ts";
import { Connected } from "../../connection/model/connection_status.ts";
import { ActiveProxyCardData } from "./active_proxy_card_data.ts";

type Outbound = MessageInitShape<typeof OutboundInfoSchema>;
const { READY, CONNECTING, FAILED } = Status;

/** The core's groups when the user has picked one of them or a proxy; the fastest proxy answers after 90 ms. */
const groups = (picked: Outbound, chainHop?: Outbound) =>
  create(OutboundGroupListSchema, {
    chainHop,
    items: [
      { tag: "select", selectable: true, items: [picked] },
      { tag: "lowest", items: [{ tag: "fast § 1", urlTestDelay: 90 }] },
    ],
  });
/**
 * Being a group, it is resolved to its current member "fast § 1" with 90 ms, and there is no offer
 * to switch.
 */
const lowest = { tag: "lowest", isGroup: true };
/**
 * 65,535 is neither 0 nor below 65,000, so it counts as a failed test. No group has this tag, so
 * the pick itself is the server.
 */
const dead = { tag: "dead", urlTestDelay: 65_535 };
/**
 * Its delay is 0 by default, which reads as connecting, not as failed.
 */
const untested = { tag: "new" };

// The columns are a title, the pick, the chain, the hop, the expected card and the expected
// health. A chain changes which step waits: an "unblocker" hop that isn't connected makes the
// server wait, even a dead one, which also takes away the switch. With "extraSecurity" it is the
// hop that waits for the server.
it.each<[string, Outbound, ChainStatus, Outbound | undefined, string, string]>([
  ["the fastest", lowest, "off", undefined, "fast connected", "ok"],
  ["an untested proxy", untested, "off", undefined, "new connecting", "pending"],
  ["a dead proxy", dead, "off", undefined, "dead failed switch", "failed degraded"],
  [
    "a hop before it",
    lowest,
    "unblocker",
    { status: READY, urlTestDelay: 95 },
    "fast connected hop connected",
    "ok hop ok",
  ],
  [
    "a hop before it that connects",
    dead,
    "unblocker",
    { status: CONNECTING },
    "dead waiting hop connecting",
    "failed hop pending",
  ],
  [
    "a hop behind it",
    lowest,
    "extraSecurity",
    { status: READY, urlTestDelay: 95 },
    "fast connected hop connected",
    "ok hop ok",
  ],
  [
    "a hop behind it that fails",
    lowest,
    "extraSecurity",
    { status: FAILED },
    "fast connected hop failed",
    "ok hop failed degraded",
  ],
  [
    "a hop that is up and was never tested",
    lowest,
    "unblocker",
    { status: READY },
    "fast connected hop connected",
    "ok hop ok",
  ],
  [
    "a hop that is up and doesn't answer",
    lowest,
    "unblocker",
    { status: READY, urlTestDelay: 65_535 },
    "fast waiting hop failed",
    "ok hop failed degraded",
  ],
  [
    "a hop behind a dead proxy",
    dead,
    "extraSecurity",
    { status: READY },
    "dead failed switch hop waiting",
    "failed hop blocked degraded",
  ],
  [
    "a hop that is still unknown",
    lowest,
    "extraSecurity",
    undefined,
    "fast connected hop connecting",
    "ok hop pending",
  ],
])("tells the way through %s", (_, picked, chain, hop, way, health) => {
  // An `undefined` hop leaves `chainHop` unset, which counts as connecting when there is a chain.
  const list = groups(picked, hop);
  const card = ActiveProxyCardData.from(list, chain, "warp");
  expect(
    [
      card?.server.tag.replace(" § 1", ""),
      card?.serverStep,
      card?.canSwitchToLowest && "switch",
      card?.hopStep && `hop ${card.hopStep}`,
    ]
      .filter(Boolean)
      .join(" "),
  ).toBe(way);
  // The health gets the card's own `hopStep`, so both judge the hop alike; that is why a waiting
  // hop turns up as blocked.
  const { pick, hopState, degraded } = ConnectionHealth.from(new Connected(), list, chain, card?.hopStep);
  // Parts that don't apply are `false` and filtered out; without a chain the hop isn't mentioned.
  expect([pick, chain !== "off" && `hop ${hopState}`, degraded && "degraded"].filter(Boolean).join(" ")).toBe(health);
});
