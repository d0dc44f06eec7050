import { isJsonObject, type Json, type JsonPath } from "../../../core/json/json.ts";
import { isParent } from "./json_tree.ts";

/** The members whose name or text holds what is searched for, in the document's order. */
export function findMatchingKeys(data: Json, search: string): readonly JsonPath[] {
  const query = search.toLowerCase();
  const hits: JsonPath[] = [];
  const isHit = (text: Json) => typeof text === "string" && text.toLowerCase().includes(query);
  const look = (value: Json, path: JsonPath) => {
    if (!isParent(value)) return;
    const isObject = isJsonObject(value);
    for (const [key, part] of value.entries()) {
      if (isObject && (isHit(key as string) || isHit(part))) hits.push([...path, key]);
      if (isParent(part)) look(part, [...path, key]);
    }
  };
  look(data, []);
  return hits;
}
