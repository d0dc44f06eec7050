import type { Translations } from "../../../core/localization/translations.ts";
import { type OutboundInfo, Status } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { groupDisplayName, isHiddenTag, visibleTag } from "../../../singbox/model/outbound_tags.ts";

type ProxyRowState =
  | "ready"
  | "connecting"
  | "reconnecting"
  | "searching"
  | "registering"
  | "failed"
  | "pingFailed"
  | "resting"
  | "untested";

/** Whether a test measured the delay; 0 is untested, anything else a failure. */
export const isValidDelay = (delay: number): boolean => delay >= 1 && delay < 65_000;

/** In milliseconds, if need be as it was in an earlier run; 0 when none is known. */
export function knownDelay({ urlTestDelay, sortDelay }: OutboundInfo): number {
  const delay = urlTestDelay || sortDelay;
  return isValidDelay(delay) ? delay : 0;
}

const statusMark = /\s+(· )?(⏳|⌛|🔍|❌|🔑)\s.*$/u;
const spreadingGroups = ["pool", "round-robin", "consistent-hashing", "sticky-sessions"];

const scannerEndpoint = /^(.*?) · 🔍 (\[[0-9a-fA-F:]+\]:\d+|\d+\.\d+\.\d+\.\d+:\d+)(.*)$/u;

/** Takes the address that a scan has found out of an outbound's type, if it has one. */
export function splitScannerEndpoint(type: string) {
  const [, before = "", endpoint, after = ""] = scannerEndpoint.exec(type) ?? [];
  return endpoint && { before, endpoint, after };
}

/** What a person reads about an outbound of the core. */
export const OutboundInfoCard = {
  name: ({ tag }: OutboundInfo): string => visibleTag(tag),

  /** The protocol, without what the core adds to it while the outbound is not ready. */
  typeWithoutStatus: ({ type, status }: OutboundInfo): string =>
    status === Status.READY ? type : type.replace(statusMark, ""),

  nameWithDetour: ({ detour, tagDisplay }: OutboundInfo): string =>
    detour && !isHiddenTag(detour) ? `${tagDisplay} → ${visibleTag(detour)}` : tagDisplay,

  /** Without the proxy that it goes through. */
  ownName: ({ isGroup, tagDisplay }: OutboundInfo, t: Translations): string =>
    isGroup ? groupDisplayName(tagDisplay, t) : tagDisplay,

  displayName: (outbound: OutboundInfo, t: Translations): string =>
    outbound.isGroup ? OutboundInfoCard.ownName(outbound, t) : OutboundInfoCard.nameWithDetour(outbound),

  /** The member that a group uses now. */
  groupNowDisplay({ groupSelectedTagDisplay }: OutboundInfo, { pages }: Translations): string {
    const name = groupSelectedTagDisplay.trim();
    return spreadingGroups.includes(name) ? pages.settings.autoSelect.spreadNow : name;
  },

  /** The core could not read its configuration, and says so in the type. */
  isInvalid: (outbound: OutboundInfo): boolean => /^Invalid:?\s+\S/.test(OutboundInfoCard.typeWithoutStatus(outbound)),

  /** Whether the exit address was measured in this run. */
  hasIp: ({ ipinfo }: OutboundInfo): boolean => !!ipinfo?.ip && !ipinfo.fromCache,

  rowState({ resting, status, urlTestDelay }: OutboundInfo): ProxyRowState {
    if (resting) return "resting";
    switch (status) {
      case Status.CONNECTING:
        return "connecting";
      case Status.REGISTERING:
        return "registering";
      case Status.SEARCHING:
        return "searching";
      case Status.RECONNECTING:
        return "reconnecting";
      case Status.FAILED:
        return "failed";
      default:
        if (isValidDelay(urlTestDelay)) return "ready";
        return urlTestDelay === 0 ? "untested" : "pingFailed";
    }
  },
};
