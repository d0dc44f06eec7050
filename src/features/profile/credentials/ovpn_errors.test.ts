import { expect, test } from "vitest";
import { displayFingerprint, ovpnAuthFailed, ovpnUntrustedFingerprint } from "./ovpn_errors.ts";

test.each([
  ["authentication failed", true],
  ["authentication failed: wrong password", true],
  ["authentication failed: authentication failed: temporary failure", false],
  ["authentication failed: dynamic challenge required", false],
])("%s: the user can help: %s", (error, isAsked) => {
  expect(ovpnAuthFailed(error)).toBe(isAsked);
});

test("a certificate's fingerprint is found in an error, and shown as it was there", () => {
  const shown = Array.from({ length: 32 }, (_, i) => `A${(i % 16).toString(16).toUpperCase()}`).join(":");
  const fingerprint = ovpnUntrustedFingerprint(`tls: add peer-fingerprint ${shown} to trust it`) ?? "";
  expect(fingerprint).toMatch(/^[\da-f]{64}$/);
  expect(displayFingerprint(fingerprint)).toBe(shown);
  expect(ovpnUntrustedFingerprint(`peer-fingerprint ${shown.slice(3)}`)).toBeNull();
});
