import type { Translations } from "../../../core/localization/translations.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { ChainType } from "../../../singbox/model/chain_type.ts";
import type { ConnectionHealth } from "./connection_health.ts";
import { type ConnectionStatus, Disconnected } from "./connection_status.ts";
import { healthSummary } from "./health_summary.ts";

/** How the connect button looks. Broken is a tunnel that is up, but through which no traffic gets. */
export type EclipseLook = "loading" | "idle" | "starting" | "waiting" | "connected" | "broken" | "stopping" | "error";

export interface ConnectionLook {
  readonly look: EclipseLook;
  /** The colour of the logo and its rings. */
  readonly accent: string;
  readonly statusLine: string;
}

/** The same in every theme, since the disc is always white. */
const accents = {
  idle: "#4a4d8b",
  busy: "#455fe9",
  connected: "#44a334",
  degraded: "#e3a63a",
  noProxies: "#b9b067",
  failed: "#f44336",
};

/** What the connect button and the home-screen widget tell of the tunnel. */
export function connectionLook(
  { kind, value: status }: AsyncValue<ConnectionStatus>,
  health: ConnectionHealth | null,
  t: Translations,
): ConnectionLook {
  if (kind === "error" || (status instanceof Disconnected && status.connectionFailure)) {
    return { look: "error", accent: accents.failed, statusLine: t.connection.failed };
  }
  if (!status) return { look: "loading", accent: accents.idle, statusLine: "" };
  const statusLine = status.present(t);
  switch (status.name) {
    case "disconnected":
      return { look: "idle", accent: accents.idle, statusLine };
    case "connecting":
      return { look: "starting", accent: accents.busy, statusLine };
    case "disconnecting":
      return { look: "stopping", accent: accents.busy, statusLine };
    case "waiting":
    case "hotReloading":
      return { look: "waiting", accent: accents.busy, statusLine };
    case "noAvailableProxies":
      return { look: "broken", accent: accents.noProxies, statusLine };
    case "notResponding":
      return { look: "broken", accent: accents.degraded, statusLine };
    case "connected":
      if (health?.degraded)
        return { look: "broken", accent: accents.degraded, statusLine: healthSummary(health, t).text };
      if (!health?.hopPending) return { look: "connected", accent: accents.connected, statusLine };
      return {
        look: "waiting",
        accent: accents.busy,
        statusLine: t.connection.health.hopPending({ chain: chainTitle(health, t) }),
      };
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
