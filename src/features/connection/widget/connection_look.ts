import type { Translations } from "../../../core/localization/translations.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { ChainType } from "../../chain/model/chain_type.ts";
import type { ConnectionHealth } from "../../proxy/model/connection_health.ts";
import { type ConnectionStatus, Disconnected } from "../model/connection_status.ts";

/** How the connect button looks. Broken is a tunnel that is up, but through which no traffic gets. */
export type EclipseLook = "loading" | "idle" | "starting" | "waiting" | "connected" | "broken" | "stopping" | "error";

export interface ConnectionLook {
  readonly look: EclipseLook;
  readonly statusLine: string;
}

/** What the connect button tells of the tunnel. */
export function connectionLook(
  { kind, value: status }: AsyncValue<ConnectionStatus>,
  health: ConnectionHealth | null,
  t: Translations,
): ConnectionLook {
  if (kind === "error" || (status instanceof Disconnected && status.connectionFailure)) {
    return { look: "error", statusLine: t.connection.failed };
  }
  if (!status) return { look: "loading", statusLine: "" };
  const statusLine = status.present(t);
  switch (status.name) {
    case "disconnected":
      return { look: "idle", statusLine };
    case "connecting":
      return { look: "starting", statusLine };
    case "disconnecting":
      return { look: "stopping", statusLine };
    case "waiting":
    case "hotReloading":
      return { look: "waiting", statusLine };
    case "noAvailableProxies":
      return { look: "broken", statusLine };
    case "connected": {
      const { pickDead, hopFailed, hopPending } = t.connection.health;
      const chain = chainTitle(health, t);
      if (health?.degraded) {
        const trouble = health.pick === "failed" ? pickDead : hopFailed({ chain });
        return { look: "broken", statusLine: trouble };
      }
      if (health?.hopPending) return { look: "waiting", statusLine: hopPending({ chain }) };
      return { look: "connected", statusLine };
    }
  }
}

/** The chain's hop and how it is doing. */
export function hopLine(health: ConnectionHealth, t: Translations): string {
  const { hopReady, hopConnecting, hopBlocked, hopNoReply, hopBroken } = t.connection.health;
  const state = {
    ok: hopReady,
    pending: hopConnecting,
    blocked: hopBlocked,
    failed: health.hopNoReply ? hopNoReply : hopBroken,
  }[health.hopState];
  return `${chainTitle(health, t)}: ${state}`;
}

const chainTitle = (health: ConnectionHealth | null, t: Translations) =>
  health?.chain ? ChainType.present(health.chain, t) : "";
