/*
 * Keeps preferences as two JSON objects on disk, one readable and one encrypted with AES-256-GCM
 * under a key in a file of its own. A write reads its whole area, changes one entry and replaces
 * the file. It has no await between the reading and the saving, so writes within one process can't
 * lose each other's entries.
 */
import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { existsSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import type { PreferenceArea, PreferenceStore, PreferenceValue } from "../../src/core/platform/preference_store.ts";
import { replaceFile } from "./replace_file.ts";

type Values = Record<string, PreferenceValue>;

const keyLength = 32;

class DecryptionError extends Error {}

/** Two files beside the app's directories. Nothing is kept in memory, so that two hosts may share them. */
export function createPreferenceStore(root: string): PreferenceStore {
  const paths: Record<PreferenceArea, string> = {
    plain: join(root, "preferences.json"),
    protected: join(root, "protected_preferences"),
  };
  const keyPath = join(root, "device.key");

  const read = (area: PreferenceArea): Values => {
    if (!existsSync(paths[area]) || (area === "protected" && !existsSync(keyPath))) return {};
    const content = readFileSync(paths[area]);
    return JSON.parse(area === "protected" ? decrypt(content, readFileSync(keyPath)) : content.toString());
  };
  /** Secrets that can't be decrypted are lost, and must not stand in the way of new ones. */
  const readForWriting = (area: PreferenceArea): Values => {
    try {
      return read(area);
    } catch (error) {
      if (error instanceof DecryptionError) return {};
      // A plain file that isn't valid JSON ends here: the write fails and the file stays as it
      // was.
      throw error;
    }
  };
  const save = (area: PreferenceArea, values: Values) => {
    const text = JSON.stringify(values, null, 2);
    if (area === "plain") return replaceFile(paths.plain, text);
    // A key cut short would make createCipheriv throw. A new one costs nothing more, since what
    // the old key locked can't be read by now.
    const hasKey = statSync(keyPath, { throwIfNoEntry: false })?.size === keyLength;
    if (!hasKey) replaceFile(keyPath, randomBytes(keyLength), { ownerOnly: true });
    replaceFile(paths.protected, encrypt(text, readFileSync(keyPath)), { ownerOnly: true });
  };

  return {
    load: async (area) => read(area),
    async write(area, key, value) {
      const { [key]: _, ...others } = readForWriting(area);
      save(area, value === null ? others : { ...others, [key]: value });
    },
  };
}

function encrypt(text: string, key: Buffer) {
  // GCM needs another nonce for each text under the same key.
  const nonce = randomBytes(12);
  const cipher = createCipheriv("aes-256-gcm", key, nonce);
  const content = Buffer.concat([cipher.update(text), cipher.final()]);
  // decrypt cuts at the same places: nonce up to 12, tag up to 28, then the content.
  return Buffer.concat([nonce, cipher.getAuthTag(), content]);
}

function decrypt(bytes: Buffer, key: Buffer) {
  try {
    const decipher = createDecipheriv("aes-256-gcm", key, bytes.subarray(0, 12)).setAuthTag(bytes.subarray(12, 28));
    return decipher.update(bytes.subarray(28), undefined, "utf8") + decipher.final("utf8");
  } catch (cause) {
    throw new DecryptionError("the protected preferences or their key are damaged", { cause });
  }
}
