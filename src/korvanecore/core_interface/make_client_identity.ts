/*
 * Makes an RSA key pair and a certificate signed with that same key, and returns both as PEM text;
 * `reflect-metadata` is imported first because the certificate library needs it when it loads.
 */
import "reflect-metadata";
import {
  BasicConstraintsExtension,
  type Extension,
  KeyUsageFlags,
  KeyUsagesExtension,
  PemConverter,
  X509CertificateGenerator,
} from "@peculiar/x509";
import type { ClientIdentity } from "./client_identity.ts";

/**
 * Serves both to generate the key and to sign with it; the exponent's bytes are big-endian, so 1,
 * 0, 1 is 65537.
 */
const algorithm = {
  name: "RSASSA-PKCS1-v1_5",
  hash: "SHA-256",
  publicExponent: new Uint8Array([1, 0, 1]),
  modulusLength: 2048,
};

export const makeClientIdentity = (): Promise<ClientIdentity> => makeIdentity("korvane");

/** Makes a key and its self-signed certificate, which is always valid: a TV's clock may be decades off when it starts. */
export async function makeIdentity(name: string, extensions: readonly Extension[] = []): Promise<ClientIdentity> {
  // The key has to be extractable, or `exportKey` would reject at the end.
  const keys = await crypto.subtle.generateKey(algorithm, true, ["sign", "verify"]);
  // The first extension marks the certificate as not a CA, and a caller's extensions follow the
  // two fixed ones.
  const certificate = await X509CertificateGenerator.createSelfSigned({
    name: `CN=${name}`,
    notBefore: new Date(0),
    notAfter: new Date("9999-12-31T23:59:59Z"),
    signingAlgorithm: algorithm,
    keys,
    extensions: [
      new BasicConstraintsExtension(false, undefined, true),
      new KeyUsagesExtension(KeyUsageFlags.digitalSignature | KeyUsageFlags.keyEncipherment, true),
      ...extensions,
    ],
  });
  return {
    certificate: certificate.toString("pem"),
    key: PemConverter.encode(await crypto.subtle.exportKey("pkcs8", keys.privateKey), "PRIVATE KEY"),
  };
}
