import { infraLogger } from "../../core/logger/logger.ts";
import type { Files } from "../../core/platform/files.ts";
import { runInWorker } from "../../core/utils/async/worker_task.ts";
import { bytesOfPem, readCertificate } from "./certificate.ts";

/** The TLS client certificate and key with which the app authenticates to the cores. Both are in PEM format. */
export interface ClientIdentity {
  readonly certificate: string;
  readonly key: string;
}

const logger = infraLogger("ClientIdentity");

/** Loads the stored identity. If it is missing or invalid, a new one is created and stored. */
export async function loadClientIdentity(files: Files): Promise<ClientIdentity> {
  const { baseDir } = await files.directories();
  const folder = `${baseDir}/grpc`;
  const paths = { certificate: `${folder}/client.crt`, key: `${folder}/client.key` };
  const read = async (path: string) => new TextDecoder().decode(await files.read(path));

  try {
    const stored = { certificate: await read(paths.certificate), key: await read(paths.key) };
    await check(stored);
    return stored;
  } catch {
    logger.warning("the client identity is missing or of no use, making a new one"); // the error may quote the key
  }
  const identity = await newIdentity();
  try {
    await files.makeDirectory(folder);
    await files.write(paths.key, new TextEncoder().encode(identity.key), { ownerOnly: true });
    await files.write(paths.certificate, new TextEncoder().encode(identity.certificate));
  } catch (error) {
    logger.warning("the client identity could not be kept", error);
  }
  return identity;
}

/** Creates an identity in a worker, since that is slow and needs a big library. Outside a browser it runs inline. */
const newIdentity = async (): Promise<ClientIdentity> =>
  typeof Worker === "undefined"
    ? (await import("./make_client_identity.ts")).makeClientIdentity()
    : runInWorker(new Worker(new URL("./client_identity_worker.ts", import.meta.url), { type: "module" }));

const algorithm = { name: "RSASSA-PKCS1-v1_5", hash: "SHA-256" };

/**
 * The certificate is self-signed, so a valid signature proves both that it is intact and that it matches the key. Its
 * dates don't count: the device's clock may be wrong, and a running tunnel answers only to this certificate.
 */
async function check({ certificate, key }: ClientIdentity) {
  const { signed, signature } = readCertificate(certificate);
  const privateKey = await crypto.subtle.importKey("pkcs8", bytesOfPem(key), algorithm, true, ["sign"]);
  const { kty, n, e } = await crypto.subtle.exportKey("jwk", privateKey);
  const publicKey = await crypto.subtle.importKey("jwk", { kty, n, e }, algorithm, false, ["verify"]);
  if (!(await crypto.subtle.verify(algorithm, publicKey, signature, signed))) throw new Error("not valid");
}
