import { create } from "@bufbuild/protobuf";
import { timestampFromDate } from "@bufbuild/protobuf/wkt";
import {
  IpInfoSchema,
  type OutboundInfo,
  ServerUpgradeSchema,
  Status,
} from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import { noAnswer } from "./outbounds.ts";

const cachedAddress = create(IpInfoSchema, { ip: "203.0.113.7", countryCode: "NL", fromCache: true });

const oldServer = create(ServerUpgradeSchema, {
  id: "reality_classical_key_share",
  warnFrom: timestampFromDate(new Date("2026-01-01")),
  removeAt: timestampFromDate(new Date("2027-01-01")),
});

/** All that the app can show about a proxy, for the proxies to take in turn. */
export const poses: readonly Partial<OutboundInfo>[] = [
  { status: Status.READY, urlTestDelay: 0 },
  { status: Status.READY, urlTestDelay: 120, insecureReason: "plaintext", isSecure: false },
  { status: Status.READY, urlTestDelay: 900, insecureReason: "no_cipher", isSecure: false },
  { status: Status.READY, urlTestDelay: 1600, insecureReason: "weak_cipher", isSecure: false },
  { status: Status.READY, urlTestDelay: noAnswer, insecureReason: "tls_insecure", isSecure: false },
  { status: Status.CONNECTING, type: "VLESS ⏳ connecting", detour: "Relay § 1 §hide§" },
  { status: Status.RECONNECTING, ipinfo: cachedAddress },
  { status: Status.SEARCHING, type: "WARP · 🔍 203.0.113.20:2408" },
  { status: Status.FAILED, urlTestDelay: noAnswer, error: "connection refused" },
  { status: Status.REGISTERING, needsUpgrade: [oldServer] },
];

/** Groups as a core makes them for routing rules: one to select in, one that selects by itself. */
export const ruleGroups = [{ tag: "Streaming §rule-1", selected: "lowest" }, { tag: "Updates §rule-2" }];
