import { crc32, gunzipSync, gzipSync } from "node:zlib";
import { type DisguiseTexts, disguiseTexts } from "./disguise_texts.ts";

/**
 * Disguises of this host's own, in place of the native core's: neither reads the other's.
 *
 * All but "compressed" carry a frame: the content's length (4 bytes), the content and its CRC-32.
 */
interface Disguise {
  readonly method: string;
  readonly lang: string;
}

/** Why a text can't be disguised in the way that was asked for. */
export class DisguiseError extends Error {}

export function disguise(content: Uint8Array, { method, lang }: Disguise, carrier: string) {
  const texts = disguiseTexts[lang];
  if (method === "compressed") return compressedPrefix + gzipSync(content).toString("base64url");
  if (!texts) throw new DisguiseError(`there are no disguises in the language "${lang}"`);
  if (content.length === 0) throw new DisguiseError("there is nothing to disguise");
  const digits = frame(content);
  switch (method) {
    case "letters":
      return inLetters(digits, texts);
    case "mini": {
      const around = carrier || texts.around;
      if (!around.includes("{}")) throw new DisguiseError('the carrier has no "{}" for the text');
      return around.replace("{}", () => inLetters(digits, texts));
    }
    case "compact":
      return inWords(digits, texts).join(" ");
    case "sentence":
      return inWords(digits, texts)
        .map((word, i) => (i % 8 === 7 ? word + texts.fullStop : word))
        .join(" ");
    case "zwc": {
      const [first = "", ...rest] = carrier || texts.ordinary;
      return first + digits.replace(/./g, (digit) => invisiblePair(Number.parseInt(digit, 16))) + rest.join("");
    }
    case "stealth":
      return inLookAlikes(digits, carrier || texts.lookAlike);
    default:
      throw new DisguiseError(`there is no disguise "${method}"`);
  }
}

/** What a text hides, and how; none for an ordinary one. */
export function undisguise(text: string): (Disguise & { content: Uint8Array }) | undefined {
  if (text.startsWith(compressedPrefix)) {
    const content = unzip(text.slice(compressedPrefix.length));
    return content && { content, method: "compressed", lang: "" };
  }
  for (const [lang, texts] of Object.entries(disguiseTexts)) {
    const content = fromLetters(text, texts);
    if (content) return { content, method: /\s/.test(text) ? "mini" : "letters", lang };
    const said = fromWords(text, texts);
    if (said) return { content: said, method: text.includes(texts.fullStop) ? "sentence" : "compact", lang };
  }
  const unseen = unframe(fromInvisible(text));
  if (unseen) return { content: unseen, method: "zwc", lang: "" };
  const lookAlike = unframe(fromLookAlikes(text));
  return lookAlike && { content: lookAlike, method: "stealth", lang: "" };
}

/** The frame in hexadecimal digits, of which every method hides one at a time. */
function frame(content: Uint8Array) {
  const bytes = Buffer.alloc(content.length + 8);
  bytes.writeUInt32BE(content.length);
  bytes.set(content, 4);
  bytes.writeUInt32BE(crc32(content), content.length + 4);
  return bytes.toString("hex");
}

/** More may follow the frame. An empty one is none: ordinary texts look like it. */
function unframe(digits: string) {
  const length = Number.parseInt(digits.slice(0, 8), 16);
  if (!length || digits.length < 2 * length + 16) return undefined;
  const bytes = Buffer.from(digits.slice(8, 2 * length + 16), "hex");
  const content = bytes.subarray(0, length);
  return crc32(content) === bytes.readUInt32BE(length) ? content : undefined;
}

function inLetters(digits: string, { letters }: DisguiseTexts) {
  return digits.replace(/./g, (digit) => letters.charAt(Number.parseInt(digit, 16)));
}

/** The carrier's own letters may touch the hidden ones. */
function fromLetters(text: string, { letters }: DisguiseTexts) {
  for (const [run] of text.matchAll(new RegExp(`[${letters}]{18}[${letters}]*`, "g"))) {
    const digits = run.replace(/./g, (letter) => letters.indexOf(letter).toString(16));
    for (let start = 0; start <= digits.length - 18; start++) {
      const content = unframe(digits.slice(start));
      if (content) return content;
    }
  }
  return undefined;
}

function inWords(digits: string, { words }: DisguiseTexts) {
  return Array.from(digits, (digit) => words[Number.parseInt(digit, 16)] ?? "");
}

function fromWords(text: string, { words, fullStop }: DisguiseTexts) {
  if (!words.some((word) => text.startsWith(word))) return undefined;
  const said = text.replaceAll(fullStop, " ").trim().split(/\s+/);
  const digits = said.map((word) => words.indexOf(word));
  return digits.includes(-1) ? undefined : unframe(digits.map((digit) => digit.toString(16)).join(""));
}

/** Invisible characters that no ordinary text has, unlike the joiners of Persian and of emoji. */
const invisible = "\u2061\u2062\u2063\u2064";

function invisiblePair(digit: number) {
  return invisible.charAt(digit >> 2) + invisible.charAt(digit & 3);
}

function fromInvisible(text: string) {
  const pairs = text.replace(/[^\u2061-\u2064]/g, "").match(/../g) ?? [];
  return pairs
    .map((pair) => (4 * invisible.indexOf(pair.charAt(0)) + invisible.indexOf(pair.charAt(1))).toString(16))
    .join("");
}

/** A Latin letter is a 0, the Cyrillic one that looks the same a 1. */
const latin = "aceopx";
const cyrillic = "асеорх";

function inLookAlikes(digits: string, carrier: string) {
  const bits = Array.from(digits, (digit) => Number.parseInt(digit, 16).toString(2).padStart(4, "0")).join("");
  let next = 0;
  const text = carrier.replace(/[aceopxасеорх]/g, (letter) => {
    if (next === bits.length) return letter;
    const place = Math.max(latin.indexOf(letter), cyrillic.indexOf(letter));
    return (bits[next++] === "1" ? cyrillic : latin).charAt(place);
  });
  if (next < bits.length) throw new DisguiseError("the carrier is too short");
  return text;
}

function fromLookAlikes(text: string) {
  if (!/[асеорх]/.test(text)) return ""; // few texts have one, every frame has
  const letters = text.match(/[aceopxасеорх]/g) ?? [];
  const bits = letters.map((letter) => (latin.includes(letter) ? "0" : "1")).join("");
  return (bits.match(/.{4}/g) ?? []).map((four) => Number.parseInt(four, 2).toString(16)).join("");
}

const compressedPrefix = "gz://";

function unzip(code: string) {
  try {
    return gunzipSync(Buffer.from(code, "base64url"), { maxOutputLength: 32 * 1024 * 1024 });
  } catch {
    return undefined;
  }
}
