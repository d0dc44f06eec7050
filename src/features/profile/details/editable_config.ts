import { isJsonList, isJsonObject, type Json, type JsonList, type JsonObject } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { entryLists, itemsIn, textIn } from "../config_editor/config_entries.ts";

/** What the user may edit of a configuration. */
export interface EditableConfig {
  /** Whether the text is JSON with the proxies alone; else it is the whole configuration, whatever that is. */
  readonly isJson: boolean;
  readonly text: string;
}

/** Groups and ways around the proxies: the engine makes its own. */
const hiddenTypes: readonly unknown[] = ["selector", "urltest", "dns", "block"];
const hiddenTags: readonly unknown[] = ["direct", "bypass", "direct-fragment"];

export function editableConfig(text: string): EditableConfig {
  const config = readObject(text);
  const endpoints = config?.get("endpoints") ?? [];
  if (!config || !isJsonList(endpoints)) return { isJson: false, text };
  const outbounds = itemsIn(config, "outbounds").filter(isProxy);
  const shown = new Map<string, Json>([
    ["outbounds", outbounds],
    ["endpoints", endpoints],
  ]);
  return { isJson: true, text: writeJson(shown) };
}

/**
 * The stored configuration with what the user changed in the shown one. All else stays: what was not shown, and what an
 * update has brought since.
 */
export function withEdits(stored: string, shown: string, edited: string): string {
  const config = readObject(stored);
  const before = readObject(shown);
  const after = readObject(edited);
  if (!config || !before || !after) return edited;
  const proxies = tagsIn(after);
  const gone = tagsIn(before);
  for (const tag of proxies) gone.delete(tag);
  const mend = (group: Json) => withMembers(group, gone, proxies);
  const merged = entryLists.map((list): [string, Json] => [
    list,
    mergeEntries(itemsIn(config, list), itemsIn(before, list), itemsIn(after, list), mend),
  ]);
  return writeJson(new Map([...config, ...after, ...merged]), 2);
}

function mergeEntries(stored: JsonList, before: JsonList, after: JsonList, mend: (group: Json) => Json): JsonList {
  const [now, was, is] = [byTag(stored), byTag(before), byTag(after)];
  const own = [...is].map(([tag, entry]) => (sameValue(entry, was.get(tag)) ? now.get(tag) : entry));
  const others = [...now].filter(([tag]) => !was.has(tag) && !is.has(tag)).map(([, entry]) => entry);
  return [...own.filter((entry) => entry !== undefined), ...others.map(mend)];
}

/** The engine refuses a group that names a proxy which is gone, or none at all. */
function withMembers(group: Json, gone: ReadonlySet<Json | undefined>, proxies: ReadonlySet<string>): Json {
  const members = isJsonObject(group) ? group.get("outbounds") : undefined;
  if (!isJsonObject(group) || !isJsonList(members)) return group;
  const left = members.filter((tag) => !gone.has(tag));
  const next = left.length > 0 ? left : [...proxies];
  return new Map(
    [...group, ["outbounds", next] as const].filter(([name, value]) => name !== "default" || !gone.has(value)),
  );
}

/** Entries that share a tag are told apart by their order. */
function byTag(entries: JsonList): ReadonlyMap<string, Json> {
  const counts = new Map<string, number>();
  return new Map(
    entries.map((entry) => {
      const tag = tagOf(entry);
      const count = (counts.get(tag) ?? 0) + 1;
      counts.set(tag, count);
      return [count === 1 ? tag : `${tag}\n${count}`, entry];
    }),
  );
}

const tagOf = (entry: Json) => (isJsonObject(entry) ? textIn(entry, "tag") : "");

const tagsIn = (config: JsonObject) => new Set(entryLists.flatMap((list) => itemsIn(config, list).map(tagOf)));

function readObject(text: string): JsonObject | undefined {
  try {
    const value = parseJson(text);
    return isJsonObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

const isProxy = (entry: Json) =>
  isJsonObject(entry) &&
  entry.has("type") &&
  !hiddenTypes.includes(entry.get("type")) &&
  !hiddenTags.includes(entry.get("tag"));
