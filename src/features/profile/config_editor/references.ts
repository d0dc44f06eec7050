import { isJsonList, isJsonObject, type Json } from "../../../core/json/json.ts";

/** Where a configuration names a proxy by its tag; the detour of an inbound names another inbound. */
const references = [
  /^(?:outbounds|endpoints)\.(?:outbounds|default)$/,
  /^(?!inbounds\.).*[._]detour$/,
  /\.rules\.outbound$/,
  /^route\.final$/,
];

/**
 * Has groups, detours and rules name proxies by their new tags. For a part of a configuration, `place` tells the names
 * that lead to it, joined by dots. What names none of the old tags stays the same object.
 */
export function withReferences<T extends Json>(part: T, newTags: ReadonlyMap<string, string>, place = ""): T {
  if (typeof part === "string") {
    const tag = newTags.get(part);
    return tag !== undefined && references.some((reference) => reference.test(place)) ? (tag as T) : part;
  }
  if (isJsonList(part)) {
    const items = part.map((item) => withReferences(item, newTags, place));
    return items.every((item, index) => item === part[index]) ? part : (items as Json as T);
  }
  if (!isJsonObject(part)) return part;
  const members = [...part.entries()].map(
    ([name, value]) => [name, withReferences(value, newTags, place ? `${place}.${name}` : name)] as const,
  );
  return members.every(([name, value]) => value === part.get(name)) ? part : (new Map(members) as Json as T);
}
