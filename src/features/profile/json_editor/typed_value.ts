import { isJsonList, isJsonNumber, isJsonObject, type Json, type JsonPath } from "../../../core/json/json.ts";
import { latinDigits } from "../../../core/utils/text/latin_digits.ts";
import { memberTemplates, outboundTemplates } from "./outbound_templates.ts";

/** What the user means by typing this into the cell of a value: digits are a number, but not those of a password or tag. */
export function typedValue(typed: string, path: JsonPath, before: Json): Json {
  const text = isJsonNumber(before) ? latinDigits(typed.trim()) : typed.trim();
  const name = path.findLast((key) => typeof key === "string");
  if (name !== undefined && textNames.has(name) && !isJsonNumber(before)) return text;
  const hex = /^([+-]?)(0x[\da-f]+)$/i.exec(text);
  if (hex) return { digits: `${hex[1] === "-" ? "-" : ""}${BigInt(hex[2] as string)}` };
  const decimal = /^([+-]?)0*(\d+(?:\.\d+)?(?:e[+-]?\d+)?)$/i.exec(text);
  return decimal ? { digits: `${decimal[1] === "-" ? "-" : ""}${decimal[2]}` } : text;
}

/** The members that the engine wants to be texts, also when they consist of digits. */
const textNames = new Set(["detour"]);

function collect(name: string, value: Json) {
  if (typeof value === "string") textNames.add(name);
  else if (isJsonList(value)) for (const item of value) collect(name, item);
  else if (isJsonObject(value)) for (const [member, part] of value) collect(member, part);
}
for (const templates of [outboundTemplates, ...Object.values(memberTemplates)]) collect("", templates);
