import { isJsonObject, type Json, type JsonList, type JsonObject } from "./json.ts";

/** Of several members with one name the last one counts. Fails with a `SyntaxError` that quotes nothing: texts hold secrets. */
export function parseJson(text: string): Json {
  let at = 0;
  let depth = 0;

  function fail(position = at): never {
    const lines = text.slice(0, position).split("\n");
    const what = position < text.length ? "Unexpected character" : "Unexpected end";
    throw new SyntaxError(`${what} in line ${lines.length}, column ${(lines.at(-1) as string).length + 1}`);
  }

  function skipBlanks() {
    for (;;) {
      const code = text.charCodeAt(at);
      if (code !== 0x20 && code !== 0x0a && code !== 0x0d && code !== 0x09) return;
      at++;
    }
  }

  /** Whether this character comes next; then it is read, with the blanks behind it. */
  function skip(character: string): boolean {
    if (text[at] !== character) return false;
    at++;
    skipBlanks();
    return true;
  }

  function readValue(): Json {
    const first = text[at];
    if (first === '"') return readText();
    if (first === "{") return readNested(readObject);
    if (first === "[") return readNested(readList);
    for (const [word, value] of words) {
      if (text.startsWith(word, at)) {
        at += word.length;
        return value;
      }
    }
    number.lastIndex = at;
    const digits = number.exec(text)?.[0] ?? fail();
    at += digits.length;
    return { digits };
  }

  function readNested<T>(read: () => T): T {
    if (depth === deepest) fail();
    depth++;
    at++;
    skipBlanks();
    const value = read();
    depth--;
    return value;
  }

  function readObject(): JsonObject {
    const members = new Map<string, Json>();
    if (text[at] !== "}") {
      do {
        if (text[at] !== '"') fail();
        const name = readText();
        skipBlanks();
        if (!skip(":")) fail();
        members.set(name, readValue());
        skipBlanks();
      } while (skip(","));
    }
    if (text[at++] !== "}") fail(at - 1);
    return members;
  }

  function readList(): JsonList {
    const items: Json[] = [];
    if (text[at] !== "]") {
      do {
        items.push(readValue());
        skipBlanks();
      } while (skip(","));
    }
    if (text[at++] !== "]") fail(at - 1);
    return items;
  }

  function readText(): string {
    const start = at++;
    let isEscaped = false;
    for (let code = text.charCodeAt(at); code !== quote; code = text.charCodeAt(++at)) {
      if (code === backslash) {
        isEscaped = true;
        at++;
      } else if (!(code >= 0x20)) fail();
    }
    at++;
    if (!isEscaped) return text.slice(start + 1, at - 1);
    try {
      return JSON.parse(text.slice(start, at));
    } catch {
      return fail(start);
    }
  }

  skipBlanks();
  const value = readValue();
  skipBlanks();
  return at === text.length ? value : fail();
}

/** Undefined for what isn't JSON, and for what is no object. */
export function parseJsonObject(text: string): JsonObject | undefined {
  try {
    const value = parseJson(text);
    return isJsonObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

/** Far more than any configuration has, and far less than the stack can take. */
const deepest = 500;

const quote = 0x22;
const backslash = 0x5c;
const number = /-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?/y;
const words = [
  ["true", true],
  ["false", false],
  ["null", null],
] as const;
