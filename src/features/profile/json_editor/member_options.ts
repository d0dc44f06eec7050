import { changeAt, setAt } from "../../../core/json/edit_json.ts";
import { isJsonObject, type Json, type JsonObject } from "../../../core/json/json.ts";

/** An option replaces the members that it brings, but these only get what they lack. */
export const isCompleted = (name: string) => name === "tls" || name === "multiplex";

/** The objects that have to be enabled for the option to do anything. REALITY runs on uTLS. */
export function switchesOf(option: JsonObject): readonly (readonly string[])[] {
  const tls = option.get("tls");
  const inner = isJsonObject(tls) && tls.has("reality") ? ["utls", "reality"] : [];
  return [...[...option.keys()].filter(isCompleted).map((name) => [name]), ...inner.map((name) => ["tls", name])];
}

/** The object with one of the `memberTemplates`. */
export function withMembers(node: JsonObject, option: JsonObject): Json {
  const added = Array.from(
    option,
    ([name, sample]) => [name, isCompleted(name) ? completed(node.get(name), sample) : sample] as const,
  );
  const turnOn = (part: Json) => (isOpen(part) ? setAt(part, ["enabled"], true) : part);
  return switchesOf(option).reduce<Json>((now, path) => changeAt(now, path, turnOn), new Map([...node, ...added]));
}

function completed(own: Json | undefined, sample: Json): Json {
  if (!isOpen(own) || !isJsonObject(sample)) return own ?? sample;
  return new Map([...own, ...Array.from(sample, ([name, part]) => [name, completed(own.get(name), part)] as const)]);
}

/** An encrypted value looks like an object, but must stay as it is. */
const isOpen = (part: Json | undefined): part is JsonObject => isJsonObject(part) && !part.has("_enc");
