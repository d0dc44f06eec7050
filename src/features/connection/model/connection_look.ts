import type { Translations } from "../../../core/localization/translations.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { ChainType } from "../../chain/model/chain_type.ts";
import type { ConnectionHealth } from "../../proxy/model/connection_health.ts";
import { type ConnectionStatus, Disconnected } from "./connection_status.ts";
import { healthSummary } from "./health_summary.ts";

/** How the connect button looks. Broken is a tunnel that is up, but through which no traffic gets. */
export type EclipseLook = "loading" | "idle" | "starting" | "waiting" | "connected" | "broken" | "stopping" | "error";

export interface ConnectionLook {
  readonly look: EclipseLook;
  readonly statusLine: string;
}

/** What the connect button and the home-screen widget tell of the tunnel. */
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
    case "notResponding":
      return { look: "broken", statusLine };
    case "connected":
      if (health?.degraded) return { look: "broken", statusLine: healthSummary(health, t).text };
      if (!health?.hopPending) return { look: "connected", statusLine };
      return { look: "waiting", statusLine: t.connection.health.hopPending({ chain: chainTitle(health, t) }) };
  }
}

/** How the chain's hop is doing. */
export function hopText({ hopState, hopNoReply }: ConnectionHealth, t: Translations): string {
  const texts = t.connection.health;
  const failed = hopNoReply ? texts.hopNoReply : texts.hopBroken;
  return { ok: texts.hopReady, pending: texts.hopConnecting, blocked: texts.hopBlocked, failed }[hopState];
}

/** The chain's hop and how it is doing. */
export const hopLine = (health: ConnectionHealth, t: Translations): string =>
  `${chainTitle(health, t)}: ${hopText(health, t)}`;

const chainTitle = ({ chain }: ConnectionHealth, t: Translations) => (chain ? ChainType.present(chain, t) : "");
