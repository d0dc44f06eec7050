/** Whether an outbound's error says that the server refused the user name and password. */
export function ovpnAuthFailed(error: string): boolean {
  const isOther = /authentication failed: (?:temporary failure|dynamic challenge required)/.test(error);
  return error.includes("authentication failed") && !isOther;
}

/** The fingerprint, in hex, of a certificate that an outbound's error complains about. */
export function ovpnUntrustedFingerprint(error: string): string | null {
  const found = /peer-fingerprint ((?:[\dA-F]{2}:){31}[\dA-F]{2})/.exec(error);
  return found?.[1]?.replaceAll(":", "").toLowerCase() ?? null;
}

/** "AB:01" for "ab01". */
export function displayFingerprint(hex: string): string {
  return (hex.match(/../g) ?? []).join(":").toUpperCase();
}
