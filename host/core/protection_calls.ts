/*
 * Answers the calls that inspect, lock, disguise and decode texts, with one shared TextLock behind
 * them. A text may be locked as a whole or only in its fields, and inspection looks for the whole
 * lock first. Encoding locks before it disguises, so decoding takes the disguise off before it
 * tries any secret. Foreseen failures come back as an error or a status inside the answer.
 */
import type { ServiceImpl } from "@connectrpc/connect";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import { EncodifyStatus } from "../../src/korvanecore/generated/kcore/profile_pb.ts";
import { entriesOf, parseObject } from "./content/configuration.ts";
import { hasLockedValues } from "./content/parse_content.ts";
import { DisguiseError, disguise, undisguise } from "./disguise.ts";
import { hasLockPrefix, lockedLine, lockModeOf, lockPrefix, type TextLock } from "./locked_text.ts";

/** The calls that lock, disguise and read back texts. */
export function protectionCalls(lock: TextLock, publicKey: string): Partial<ServiceImpl<typeof Core>> {
  return {
    configInspect({ content }) {
      return { publicKey, ...inspect(textOf(content), lock) };
    },

    configEncrypt({ content, mode, password }) {
      const text = textOf(content);
      if (mode === "open" || mode === "full") return { content: lock.lock(text, mode, password) };
      if (mode !== "fields") return { error: `there is no mode "${mode}"` };
      const configuration = parseObject(text) ?? {};
      // Text that is no JSON object has become an empty configuration above, so it ends here with
      // the same error as one that has neither outbounds nor endpoints.
      if (!entriesOf(configuration, "outbounds").length && !entriesOf(configuration, "endpoints").length) {
        return { error: "only a JSON configuration has parts to lock" };
      }
      return { content: JSON.stringify(lock.lockFields(configuration, password), null, 2) };
    },

    encodifyEncode({ content, method, lang, secret, carrier }) {
      try {
        // With a secret, the locked text is what gets disguised; without one, the bytes go on as
        // they came and are never decoded as text.
        const hidden = secret ? Buffer.from(lock.lock(textOf(content), "open", secret)) : content;
        return { content: disguise(hidden, { method, lang }, carrier) };
      } catch (error) {
        if (error instanceof DisguiseError) return { error: error.message };
        throw error;
      }
    },

    encodifyDecode({ content, secrets }) {
      const given = textOf(content).trim();
      const disguised = undisguise(given);
      const text = disguised ? textOf(disguised.content) : given;
      const how = { method: disguised?.method, lang: disguised?.lang };
      const mode = lockModeOf(text);
      if (mode === "open") {
        // The first secret that opens the text ends the loop, so their order matters. If none
        // does, the answer asks for a password.
        for (const secret of ["", ...secrets]) {
          const opened = lock.open(text, secret);
          if (!opened) continue;
          return {
            ...how,
            status: EncodifyStatus.ENCODIFY_DECODED,
            content: bytesOf(opened.content),
            locked: !!secret,
          };
        }
        return { ...how, status: EncodifyStatus.ENCODIFY_NEED_PASSWORD };
      }
      // Whatever gets here without a disguise counts as plain, even if lockModeOf found a mode
      // other than "open".
      if (!disguised) return { status: EncodifyStatus.ENCODIFY_PLAIN };
      // A disguised lock can lack its prefix. It is put back so that the returned text can be
      // recognized as locked; text without a lock mode stays as it is.
      const whole = mode && !hasLockPrefix(text) ? lockPrefix + text : text;
      return { ...how, status: EncodifyStatus.ENCODIFY_DECODED, content: bytesOf(whole) };
    },
  };
}

function inspect(text: string, lock: TextLock) {
  const line = lockedLine(text);
  if (line) {
    const mode = lockModeOf(line);
    // Nobody has a key for half a text: that is the text's fault, not this app's.
    if (!mode) return { protection: "full", canOpen: true, error: "the text is damaged" };
    const opened = lock.open(line);
    if (opened) {
      return { protection: "full", hasPassword: !!opened.password, canOpen: true, isLink: isLink(opened.content) };
    }
    // The mode decides what a failed opening means: an "open" lock lacks its password, any other
    // belongs to another app.
    const error = mode === "open" ? "the text needs its password" : "the text was encrypted for another app";
    return { protection: "full", hasPassword: mode === "open", error };
  }
  if (!hasLockedValues(text)) return { protection: "none", isLink: isLink(text) };
  const opened = lock.openFields(text);
  if (!opened) return { protection: "fields", error: "the text was encrypted for another app" };
  return { protection: "fields", hasPassword: !!opened.password, canOpen: true };
}

function isLink(text: string) {
  // Space around the address is trimmed, but space inside it is not allowed, so two addresses on
  // two lines are no link.
  return /^https?:\/\/\S+$/.test(text.trim());
}

function textOf(bytes: Uint8Array) {
  return new TextDecoder().decode(bytes);
}

function bytesOf(text: string) {
  return new TextEncoder().encode(text);
}
