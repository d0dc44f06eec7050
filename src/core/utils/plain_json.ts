import type { JsonObject, JsonValue } from "@bufbuild/protobuf";

/** Plain JSON, as `JSON.parse` gives it; `core/json` has values that keep every digit and the order of their members. */
export const isPlainObject = (value: JsonValue | undefined): value is JsonObject =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** Undefined for what isn't JSON. The error would quote the text, secrets included. */
export function tryParsePlainJson(text: string): JsonValue | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Objects that both have are merged by the same rule; anything else in `changes` replaces what was there. */
export function mergePlainJson(base: JsonObject, changes: JsonObject): JsonObject {
  const merged = { ...base };
  for (const [key, change] of Object.entries(changes)) {
    const before = Object.hasOwn(base, key) ? base[key] : undefined;
    merged[key] = isPlainObject(before) && isPlainObject(change) ? mergePlainJson(before, change) : change;
  }
  return merged;
}
