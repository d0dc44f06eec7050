import { isJsonList, isJsonNumber, isJsonObject, type Json } from "../../../core/json/json.ts";

/** What stands beside the name of an object or list: enough to recognise an entry without opening it. */
export function rowSummary(value: Json, isExpanded: boolean): string {
  if (isJsonList(value)) return `[${value.length}]`;
  if (!isJsonObject(value) || isExpanded) return "";
  const type = value.get("type");
  const tag = value.get("tag");
  return `{${type === undefined ? "" : textForm(type)} [${tag === undefined ? shortForm(value) : textForm(tag)}]}`;
}

/** A value as a person would write it down, texts without quotes. */
export function textForm(value: Json): string {
  return beginning(value, Number.POSITIVE_INFINITY);
}

function shortForm(value: Json): string {
  const text = beginning(value, 21);
  return text.length > 20 ? `${text.slice(0, 20)}...` : text;
}

/** Reads no more of the value than it takes for so many characters. */
function beginning(value: Json, length: number): string {
  if (typeof value !== "object" || value === null) return String(value);
  if (isJsonNumber(value)) return value.digits;
  const isList = isJsonList(value);
  let text = isList ? "[" : "{";
  for (const [key, part] of value.entries()) {
    if (text.length >= length) return text;
    if (text.length > 1) text += ", ";
    if (!isList) text += `${key}: `;
    text += beginning(part, length - text.length);
  }
  return text + (isList ? "]" : "}");
}
