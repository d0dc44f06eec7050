import { moveAt, removeAt, setAt } from "../../../core/json/edit_json.ts";
import {
  isJsonList,
  isJsonObject,
  type Json,
  type JsonList,
  type JsonNumber,
  type JsonObject,
  type JsonPath,
} from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { withReferences } from "./references.ts";

/** The two lists of a configuration in which its proxies stand. */
export const entryLists = ["outbounds", "endpoints"] as const;
export type EntryList = (typeof entryLists)[number];

// Entries are found by identity: whoever edits one may take a while, and others may have moved meanwhile.

export function itemsIn(config: JsonObject, list: EntryList): JsonList {
  const items = config.get(list);
  return isJsonList(items) ? items : [];
}

export const entriesIn = (config: JsonObject, list: EntryList): readonly JsonObject[] =>
  itemsIn(config, list).filter(isJsonObject);

export function hasEntries(config: string): boolean {
  const value = parseJson(config);
  return isJsonObject(value) && entryLists.some((list) => entriesIn(value, list).length > 0);
}

export const textIn = (entry: JsonObject, name: string): string => {
  const value = entry.get(name);
  return typeof value === "string" ? value : "";
};

export const allEntries = (config: JsonObject) => entryLists.flatMap((list) => entriesIn(config, list));

export const tagOf = (entry: Json) => (isJsonObject(entry) ? textIn(entry, "tag") : "");

export const tagsIn = (config: JsonObject) => allEntries(config).map(tagOf);

/** At the end when no index is given; it gets the list made that the configuration lacks. */
export function withEntry(config: JsonObject, list: EntryList, entry: JsonObject, index = Infinity): JsonObject {
  return setAt(config, [list], itemsIn(config, list).toSpliced(index, 0, entry)) as JsonObject;
}

/** Where the entry stands. */
export function pathOf(config: JsonObject, entry: JsonObject): JsonPath | undefined {
  for (const list of entryLists) {
    const index = itemsIn(config, list).indexOf(entry);
    if (index >= 0) return [list, index];
  }
  return undefined;
}

/** An entry has got another tag; null when it was removed. */
export interface Rename {
  readonly from: string;
  readonly to: string | null;
}

export function renameOf(entry: JsonObject, edited: JsonObject): Rename | undefined {
  const [from, to] = [textIn(entry, "tag"), textIn(edited, "tag")];
  return from === "" || from === to ? undefined : { from, to };
}

/** Whatever named the entry still does under its new tag. */
export function withEdited(config: JsonObject, entry: JsonObject, edited: JsonObject): JsonObject {
  const path = pathOf(config, entry);
  if (!path) return config;
  const changed = setAt(config, path, edited) as JsonObject;
  const rename = renameOf(entry, edited);
  return rename?.to ? withReferences(changed, new Map([[rename.from, rename.to]])) : changed;
}

export function withoutEntry(config: JsonObject, entry: JsonObject): JsonObject {
  const path = pathOf(config, entry);
  return path ? (removeAt(config, path) as JsonObject) : config;
}

/** Moves an entry to where another one of its list stands. */
export function withMoved(config: JsonObject, entry: JsonObject, other: JsonObject): JsonObject {
  const [from, to] = [pathOf(config, entry), pathOf(config, other)];
  return from && to ? (moveAt(config, from, to[1] as number) as JsonObject) : config;
}

/** Indented by two blanks. Each entry is written once, not anew with every change: there may be thousands. */
export function writeConfig(config: JsonObject): string {
  const written = entryLists.flatMap((list): [string, Json][] => {
    const items = config.get(list);
    return isJsonList(items) ? [[list, items.map(asWritten)]] : [];
  });
  return writeJson(new Map([...config, ...written]), 2);
}

const texts = new WeakMap<JsonObject, JsonNumber>();

/** In the guise of a number, which is written just as it stands. */
function asWritten(item: Json): Json {
  if (!isJsonObject(item)) return item;
  const text = texts.get(item) ?? { digits: writeJson(item, 2).replaceAll("\n", "\n    ") };
  texts.set(item, text);
  return text;
}

/** The tag, or with " (2)", " (3)" … behind it when it is taken. */
export function freeTag(tag: string, taken: ReadonlySet<string>): string {
  let free = tag;
  for (let count = 2; taken.has(free); count++) free = `${tag} (${count})`;
  return free;
}
