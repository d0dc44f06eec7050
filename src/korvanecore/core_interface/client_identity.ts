import { infraLogger } from "../../core/logger/logger.ts";
import type { Files } from "../../core/platform/files.ts";
import { runInWorker } from "../../core/utils/worker_task.ts";
import { bytesOfPem, readCertificate } from "./certificate.ts";

/** By which the core knows the app. Both PEM. */
export interface ClientIdentity {
  readonly certificate: string;
  readonly key: string;
}

const logger = infraLogger("ClientIdentity");

/** The identity of the last run, or a new one in its place. */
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

/** Made in a worker: it takes a while and a big library, once in ten years. Outside of a page there are no workers. */
const newIdentity = async (): Promise<ClientIdentity> =>
  typeof Worker === "undefined"
    ? (await import("./make_client_identity.ts")).makeClientIdentity()
    : runInWorker(new Worker(new URL("./client_identity_worker.ts", import.meta.url), { type: "module" }));

const algorithm = { name: "RSASSA-PKCS1-v1_5", hash: "SHA-256" };

/** The certificate vouches for itself, so its signature shows both that it is whole and that it goes with the key. */
async function check({ certificate, key }: ClientIdentity) {
  const { signed, signature, notBefore, notAfter } = readCertificate(certificate);
  const privateKey = await crypto.subtle.importKey("pkcs8", bytesOfPem(key), algorithm, true, ["sign"]);
  const { kty, n, e } = await crypto.subtle.exportKey("jwk", privateKey);
  const publicKey = await crypto.subtle.importKey("jwk", { kty, n, e }, algorithm, false, ["verify"]);
  const isOwn = await crypto.subtle.verify(algorithm, publicKey, signature, signed);
  if (!isOwn || notBefore > new Date() || notAfter < new Date()) throw new Error("not valid");
}
