/*
 * Picks the one sentence that describes the connection, together with the state it stands for. A
 * tunnel that isn't connected is described by its status alone; otherwise the trouble of the hop
 * and that of the proxy are worked out and the first in order wins.
 */
import type { Translations } from "../../../core/localization/translations.ts";
import { ChainType } from "../../../singbox/model/chain_type.ts";
import type { ConnectionHealth, HealthState } from "./connection_health.ts";

/** The connection in one sentence: the first thing on the way of the traffic that is not well, if any. */
export function healthSummary(health: ConnectionHealth, t: Translations) {
  const texts = t.connection.health;
  const told = (state: HealthState, text: string) => ({ state, text });
  if (health.status.name === "noAvailableProxies") return told("failed", texts.coreNone);
  if (health.status.name !== "connected") return told("pending", texts.coreTesting);

  const chain = health.chain ? ChainType.present(health.chain, t) : "";
  const ofHop = {
    failed: told("failed", texts.hopFailed({ chain })),
    pending: told("pending", texts.hopPending({ chain })),
    ok: undefined,
    blocked: undefined,
  }[health.hopState];
  const ofPick = {
    failed: told("failed", texts.pickDead),
    pending: told("pending", texts.testing),
    ok: undefined,
    blocked: undefined,
  }[health.pick];
  // The unblocker comes before the proxy, other hops after it. With a failed proxy and a pending
  // unblocker, the pending hop is told, since the proxy can't answer yet.
  const troubles = health.chain === "unblocker" ? [ofHop, ofPick] : [ofPick, ofHop];
  return troubles.find(Boolean) ?? told("ok", texts.allGood);
}
