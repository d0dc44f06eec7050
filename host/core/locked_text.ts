import { createCipheriv, createDecipheriv, randomBytes, scryptSync } from "node:crypto";
import { isObject } from "./content/configuration.ts";

/**
 * A codec of this host's own, in place of the native core's encryption: neither reads the other's texts.
 *
 * A locked text is its prefix and the Base64url of: "KE", the mode (1 byte), salt (16), nonce (12) and the AES-256-GCM
 * text and tag of {"password", "content"}. Everyone who has the app key opens the modes "full" and "fields"; their
 * password is only asked for to make them readable for good. "open" needs its password.
 */
const lockModes = ["open", "full", "fields"] as const;
type LockMode = (typeof lockModes)[number];

interface OpenedText {
  readonly password: string;
  readonly content: string;
}

export const lockPrefix = "kenc://";
const prefixes = /^(?:kenc:\/\/|korvane-enc:)/;
const magic = "KE";
const head = 3;
const saltEnd = head + 16;
const nonceEnd = saltEnd + 12;
const tagLength = 16;

export function hasLockPrefix(text: string) {
  return prefixes.test(text);
}

/** How a text is locked, with or without its prefix; none when it is no locked text. */
export function lockModeOf(text: string): LockMode | undefined {
  const bytes = bytesOf(text);
  return bytes && lockModes[bytes[magic.length] ?? -1];
}

/** The line that holds a configuration locked as a whole, which may follow comments. */
export function lockedLine(text: string) {
  const line = text
    .split("\n")
    .map((line) => line.trim())
    .find((line) => line && !line.startsWith("#") && !line.startsWith("//"));
  return line && hasLockPrefix(line) ? line : undefined;
}

export class TextLock {
  readonly #appKey: string;

  constructor(appKey: string) {
    this.#appKey = appKey;
  }

  lock(content: string, mode: "open" | "full", password: string) {
    return this.#locker(mode, password)(content);
  }

  /** None when this host has no key for the text, or when it needs another password. */
  open(text: string, password = ""): OpenedText | undefined {
    return this.#opener(password)(text);
  }

  /** Locks the values of a configuration that say where its servers are and how to get in. */
  lockFields(configuration: Record<string, unknown>, password: string) {
    const lock = this.#locker("fields", password);
    const lockSecrets = (key: string, value: unknown) =>
      isSecret(key) && !isLockedValue(value) ? { _enc: lock(JSON.stringify(value)) } : value;
    const lockEntries = (entries: unknown) => entries && JSON.parse(JSON.stringify(entries, lockSecrets));
    return {
      ...configuration,
      outbounds: lockEntries(configuration.outbounds),
      endpoints: lockEntries(configuration.endpoints),
    };
  }

  /** A configuration with its locked values opened, and their password; none when one of them can't be. */
  openFields(json: string): { configuration: unknown; password: string } | undefined {
    const open = this.#opener("");
    let password = "";
    const openValue = (_key: string, value: unknown) => {
      if (!isLockedValue(value)) return value;
      const opened = open(value._enc);
      password ||= opened?.password ?? "";
      return JSON.parse(opened?.content ?? "");
    };
    try {
      return { configuration: JSON.parse(json, openValue), password };
    } catch {
      return undefined;
    }
  }

  /** One salt, and so one slow derivation, serves all that is locked together. */
  #locker(mode: LockMode, password: string) {
    const salt = randomBytes(saltEnd - head);
    const key = this.#key(mode, password, salt);
    return (content: string) => {
      const header = Buffer.from([...Buffer.from(magic), lockModes.indexOf(mode)]);
      const nonce = randomBytes(nonceEnd - saltEnd);
      // The header is signed too: else a "full" text could be turned into an "open" one.
      const cipher = createCipheriv("aes-256-gcm", key, nonce).setAAD(header);
      const secret = [cipher.update(JSON.stringify({ password, content })), cipher.final(), cipher.getAuthTag()];
      return lockPrefix + Buffer.concat([header, salt, nonce, ...secret]).toString("base64url");
    };
  }

  #opener(password: string) {
    const keys = new Map<string, Buffer>();
    return (text: string): OpenedText | undefined => {
      const bytes = bytesOf(text);
      const mode = lockModeOf(text);
      if (!bytes || !mode) return undefined;
      const salt = bytes.subarray(head, saltEnd);
      const saltText = salt.toString("hex");
      const key = keys.get(saltText) ?? this.#key(mode, password, salt);
      keys.set(saltText, key);
      try {
        const decipher = createDecipheriv("aes-256-gcm", key, bytes.subarray(saltEnd, nonceEnd))
          .setAAD(bytes.subarray(0, head))
          .setAuthTag(bytes.subarray(-tagLength));
        const secret = [decipher.update(bytes.subarray(nonceEnd, -tagLength)), decipher.final()];
        return JSON.parse(Buffer.concat(secret).toString());
      } catch {
        return undefined;
      }
    };
  }

  #key(mode: LockMode, password: string, salt: Buffer) {
    return scryptSync(this.#appKey + (mode === "open" ? password : ""), salt, 32);
  }
}

function bytesOf(text: string) {
  const code = text.trim().replace(prefixes, "");
  if (!/^[\w-]+$/.test(code)) return undefined;
  const bytes = Buffer.from(code, "base64url");
  return bytes.length > nonceEnd + tagLength && bytes.toString("latin1", 0, magic.length) === magic ? bytes : undefined;
}

function isSecret(key: string) {
  return key === "server" || key === "server_port" || /password|uuid|key/i.test(key);
}

function isLockedValue(value: unknown): value is { _enc: string } {
  return isObject(value) && typeof value._enc === "string";
}
