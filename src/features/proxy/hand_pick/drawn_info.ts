import { create } from "@bufbuild/protobuf";
import { type OutboundInfo, OutboundInfoSchema, Status } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { visibleTag } from "../../../singbox/model/outbound_tags.ts";
import { OutboundInfoCard } from "../model/outbound_info_card.ts";
import { countryOf } from "../model/tag_labels.ts";
import type { Candidate } from "./candidate.ts";

/** What the row of a proxy shows: here it makes no difference whether a proxy rests or when it was measured. */
export function drawnInfo({ tag, info, protocol }: Candidate, isPinged: boolean): OutboundInfo {
  if (!info) {
    const ipinfo = { countryCode: countryOf(tag), fromCache: true };
    return create(OutboundInfoSchema, { tag, tagDisplay: visibleTag(tag), type: protocol, ipinfo });
  }
  const { resting, sortDelay, urlTestDelay } = info;
  return {
    ...info,
    resting: false,
    uploadSpeedCached: false,
    downloadSpeedCached: false,
    urlTestDelay: resting && urlTestDelay < 1 ? sortDelay : urlTestDelay,
    ...(isPinged && { urlTestDelay: 0, status: Status.READY, type: OutboundInfoCard.typeWithoutStatus(info) }),
  };
}
