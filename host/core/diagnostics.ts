import { createCipheriv, publicEncrypt, randomBytes } from "node:crypto";
import { open } from "node:fs/promises";
import { strToU8, type Zippable, zipSync } from "fflate";
import { hidePrivate } from "./hide_private.ts";

const logTail = 256 * 1024;

interface DiagnosticsContent {
  readonly extraFiles: Record<string, Uint8Array>;
  readonly genericFiles: Record<string, Uint8Array>;
  readonly logFile: string;
  readonly settings: Record<string, unknown>;
}

/** A ZIP of what helps to find a fault, without what would tell who has it and where they go. */
export async function packDiagnostics(content: DiagnosticsContent) {
  const files: Zippable = {
    "core/box.log": withoutPrivate(await tail(content.logFile, logTail)),
    "core/settings.json": withoutPrivate(strToU8(JSON.stringify(content.settings, null, 2))),
  };
  for (const [name, bytes] of Object.entries(content.extraFiles)) files[lastPart(name)] = withoutPrivate(bytes);
  for (const [name, bytes] of Object.entries(content.genericFiles))
    files[`more/${lastPart(name)}`] = withoutPrivate(bytes);
  return zipSync(files);
}

/** For the holder of the private key alone: the RSA-OAEP text of an AES key, then nonce (12), tag (16) and content. */
export function encryptFor(publicKey: string, content: Uint8Array) {
  const key = randomBytes(32);
  const nonce = randomBytes(12);
  const cipher = createCipheriv("aes-256-gcm", key, nonce);
  const secret = Buffer.concat([cipher.update(content), cipher.final()]);
  return Buffer.concat([publicEncrypt(publicKey, key), nonce, cipher.getAuthTag(), secret]);
}

/** Other than texts, archives hold zero bytes; a text may begin or end within a character. */
function withoutPrivate(bytes: Uint8Array) {
  return bytes.includes(0) ? bytes : strToU8(hidePrivate(new TextDecoder().decode(bytes)));
}

function lastPart(name: string) {
  return name.split(/[/\\]/).at(-1) || "file";
}

async function tail(path: string, length: number) {
  const file = await open(path).catch(() => undefined);
  if (!file) return new Uint8Array();
  try {
    const { size } = await file.stat();
    const start = Math.max(0, size - length);
    const { buffer, bytesRead } = await file.read(Buffer.alloc(size - start), 0, size - start, start);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}
