import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { ovpnAuthFailed, ovpnUntrustedFingerprint } from "../credentials/ovpn_errors.ts";

/** What the user can give an OpenVPN outbound that fails. */
export type OvpnNeed =
  | { readonly kind: "credentials"; readonly outbound: OutboundInfo }
  | {
      readonly kind: "trust";
      readonly outbound: OutboundInfo;
      /** The certificate's, in hex. */
      readonly fingerprint: string;
      /** The user trusted another certificate before. */
      readonly changed: boolean;
    };

export function ovpnNeedOf(outbound: OutboundInfo): OvpnNeed | null {
  const { isGroup, error, type } = outbound;
  if (isGroup) return null;
  const fingerprint = ovpnUntrustedFingerprint(error);
  if (fingerprint) {
    return { kind: "trust", outbound, fingerprint, changed: error.includes("peer fingerprint mismatch") };
  }
  return /openvpn/i.test(type) && ovpnAuthFailed(error) ? { kind: "credentials", outbound } : null;
}
