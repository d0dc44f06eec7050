/*
 * Turns a Json value into text by recursion, where a number is written with the digits it carries
 * and never passes through a JavaScript number.
 */
import { isJsonList, isJsonNumber, type Json } from "./json.ts";

/** On one line, or indented by so many blanks a level. */
export function writeJson(value: Json, indent = 0): string {
  const colon = indent ? ": " : ":";
  function write(value: Json, lineStart: string): string {
    if (typeof value !== "object" || value === null) return JSON.stringify(value);
    // A number is an object here, so it has to be caught before the branch that iterates over name
    // and part pairs.
    if (isJsonNumber(value)) return value.digits;
    const inner = indent ? lineStart + " ".repeat(indent) : "";
    const [open, close, parts] = isJsonList(value)
      ? ["[", "]", value.map((item) => write(item, inner))]
      : ["{", "}", Array.from(value, ([name, part]) => JSON.stringify(name) + colon + write(part, inner))];
    // With indent 2 the outermost lineStart is "\n" and inner is "\n" plus two blanks, so the
    // closing bracket lands one level left of the items.
    return parts.length ? open + inner + parts.join(`,${inner}`) + lineStart + close : open + close;
  }
  return write(value, indent ? "\n" : "");
}
