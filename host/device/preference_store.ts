import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { PreferenceArea, PreferenceStore, PreferenceValue } from "../../src/core/platform/preference_store.ts";
import { replaceFile } from "./replace_file.ts";

type Values = Record<string, PreferenceValue>;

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
  const save = (area: PreferenceArea, values: Values) => {
    const text = JSON.stringify(values, null, 2);
    if (area === "plain") return replaceFile(paths.plain, text);
    if (!existsSync(keyPath)) replaceFile(keyPath, randomBytes(32), { ownerOnly: true });
    replaceFile(paths.protected, encrypt(text, readFileSync(keyPath)), { ownerOnly: true });
  };

  return {
    load: async (area) => read(area),
    async write(area, key, value) {
      const { [key]: _, ...others } = read(area);
      save(area, value === null ? others : { ...others, [key]: value });
    },
  };
}

function encrypt(text: string, key: Buffer) {
  const nonce = randomBytes(12);
  const cipher = createCipheriv("aes-256-gcm", key, nonce);
  const content = Buffer.concat([cipher.update(text), cipher.final()]);
  return Buffer.concat([nonce, cipher.getAuthTag(), content]);
}

function decrypt(bytes: Buffer, key: Buffer) {
  const decipher = createDecipheriv("aes-256-gcm", key, bytes.subarray(0, 12)).setAuthTag(bytes.subarray(12, 28));
  return decipher.update(bytes.subarray(28), undefined, "utf8") + decipher.final("utf8");
}
