import { isJsonObject, type Json } from "../../../core/json/json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { isParent } from "./json_tree.ts";

/** What the text view shows: objects and lists take a line for each part, and keep their indentation behind a name. */
export function stringifyData(value: Json, depth = 0): string {
  if (!isParent(value)) return writeJson(value);
  const indent = "  ".repeat(depth);
  const write = (part: Json) => stringifyData(part, depth + 1);
  const [open, close, parts] = isJsonObject(value)
    ? ["{", "}", Array.from(value, ([name, part]) => `${indent}  ${JSON.stringify(name)}: ${write(part)}`)]
    : ["[", "]", value.map((item) => (isParent(item) ? write(item) : `${indent}  ${write(item)}`))];
  return `${indent}${open}\n${parts.join(",\n")}${parts.length ? "\n" : ""}${indent}${close}`;
}
