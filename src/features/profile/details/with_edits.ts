import { jsonAt, removeAt, setAt } from "../../../core/json/edit_json.ts";
import { isJsonList, isJsonObject, type Json, type JsonList, type JsonObject } from "../../../core/json/json.ts";
import { parseJsonObject } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import {
  allEntries,
  entryLists,
  freeTag,
  itemsIn,
  type Rename,
  tagOf,
  tagsIn,
} from "../config_editor/config_entries.ts";
import { withReferences } from "../config_editor/references.ts";
import { isDirect, isPlainDirect, refuseDirectTraffic, withSafeDefault } from "./direct_outbounds.ts";
import { hasProxyType, hiddenTags, isProxy } from "./editable_config.ts";
import { lastTagOf, type Mark, successorsOf } from "./successors.ts";

/**
 * The stored configuration with what the user changed in the shown one. All else stays: what was not shown, and what an
 * update has brought since. The user can't repair what isn't shown, so that follows renamed and deleted proxies.
 * Throws a `ProfileFailure` if the edit would let traffic go out directly in place of a proxy.
 */
export function withEdits(stored: string, shown: string, edited: string, renames: readonly Rename[] = []): string {
  const config = parseJsonObject(stored);
  const before = parseJsonObject(shown);
  const given = parseJsonObject(edited);
  if (!config || !before || !given) return edited;

  const freed = freedTags(given, before, config);
  const after = withTags(given, freed);
  const fates = fatesOf(before, after, [...renames, ...Array.from(freed, ([from, to]) => ({ from, to }))]);
  const proxies = allEntries(after).filter(isServer).map(tagOf).filter(Boolean);
  // A tag that the edited configuration has means the entry that has it there, whichever had it before.
  const isFormer = notIn(["", ...tagsIn(after)]);
  const formerTags = new Map([...fates].filter(([tag]) => isFormer(tag)));
  // Typed groups and rules stay as they were typed, whatever is stored, unless the user has removed a proxy since.
  const removed = new Map(renames.flatMap(({ from, to }) => (to === null && isFormer(from) ? [[from, to]] : [])));

  const [now, was] = [followed(config, fates, proxies), followed(before, fates, proxies)];
  const is = followed(after, formerTags, proxies, removed);
  const merged = entryLists.map((list): [string, Json] => [
    list,
    mergeEntries(itemsIn(now, list), itemsIn(was, list), itemsIn(is, list)),
  ]);
  const result = new Map([...now, ...is, ...merged]);
  refuseDirectTraffic(result, config, fates);
  return writeJson(withSafeDefault(result, config, after, proxies[0]), 2);
}

/** By the tag that a shown proxy had: its new one, or null when it was deleted. Those that kept theirs are left out. */
type Fates = ReadonlyMap<string, string | null>;

/** Renames in JSON aren't reported, so they are recognised by what has stayed the same. */
function fatesOf(before: JsonObject, after: JsonObject, renames: readonly Rename[]): Fates {
  const tagged = (config: JsonObject) =>
    [...new Map(allEntries(config).map((entry) => [tagOf(entry), entry])).values()].filter(tagOf);
  const olds = tagged(before);
  const marks: readonly Mark<JsonObject>[] = [
    [(old) => lastTagOf(tagOf(old), renames), tagOf],
    [tagOf],
    [(entry) => writeJson(removeAt(entry, ["tag"]))],
    [addressOf],
  ];
  const successors = successorsOf(olds, tagged(after), marks, canBecome);
  const fates = olds.map((old): [string, string | null] => {
    const next = successors.get(old);
    return [tagOf(old), next ? tagOf(next) : null];
  });
  return new Map(fates.filter(([old, tag]) => tag !== old));
}

/** What went through a proxy never follows its new tag to a hidden entry, least of all a direct one. */
const canBecome = (old: JsonObject, next: JsonObject) =>
  tagOf(old) === tagOf(next) || (isDirect(next) ? isDirect(old) : isProxy(next));

const addressOf = (entry: JsonObject) =>
  entry.has("server") ? writeJson(["type", "server", "server_port"].map((name) => entry.get(name) ?? null)) : undefined;

/**
 * What went through a deleted proxy goes through the first one that is left, since without a reference it might go out
 * unprotected. Only the detour of a proxy stays: the user sees it, and the engine says what it lacks.
 */
function followed(config: JsonObject, fates: Fates, proxies: readonly string[], inHiddenParts = fates): JsonObject {
  if (fates.size === 0 && inHiddenParts.size === 0) return config;
  const renamed = new Map([...fates].filter((fate): fate is [string, string] => fate[1] !== null));
  const redirected = new Map(Array.from(inHiddenParts, ([old, tag]) => [old, tag ?? proxies[0] ?? old]));
  const follow = (entry: Json, list: string) => {
    const [known, newTags] = isProxy(entry) ? [fates, renamed] : [inHiddenParts, redirected];
    const isDeleted = (tag: Json | undefined) => typeof tag === "string" && known.get(tag) === null;
    const next = withReferences(withoutMembers(entry, isDeleted), newTags, list);
    return isDeleted(choiceOf(entry)) ? withProxyFirst(next, proxies) : next;
  };
  return new Map(
    Array.from(config, ([name, part]) => [
      name,
      isJsonList(part) && entryLists.some((list) => list === name)
        ? part.map((entry) => follow(entry, name))
        : withReferences(part, redirected, name),
    ]),
  );
}

function withoutMembers(group: Json, isDeleted: (tag: Json | undefined) => boolean): Json {
  const members = membersOf(group);
  if (!isJsonObject(group) || !members) return group;
  const left = members.filter((tag) => !isDeleted(tag));
  return setAt(isDeleted(group.get("default")) ? removeAt(group, ["default"]) : group, ["outbounds"], left);
}

const choiceOf = (group: Json) => jsonAt(group, ["default"]) || membersOf(group)?.[0];

/** A group that has lost its choice takes its first member, which must be there and must not be a direct one. */
function withProxyFirst(group: Json, proxies: readonly string[]): Json {
  const members = membersOf(group);
  if (!members) return group;
  const tags = new Set<Json>(proxies);
  const own = members.find((tag) => tags.has(tag));
  return setAt(group, ["outbounds"], [...new Set([...(own ? [own] : proxies), ...members])]);
}

function membersOf(group: Json): JsonList | undefined {
  const members = isJsonObject(group) ? group.get("outbounds") : undefined;
  return isJsonList(members) ? members : undefined;
}

/**
 * The user's entries fill the places of the shown ones: the engine sends traffic to the first entry by default. One that
 * is named like an unseen entry takes its place, and a list that leaves none out keeps its own order.
 */
function mergeEntries(stored: JsonList, before: JsonList, after: JsonList): JsonList {
  const [now, was, is] = [byTag(stored), byTag(before), byTag(after)];
  const isWhole = [...now.keys()].every((tag) => was.has(tag) || is.has(tag));
  const own = [...is]
    .filter(([tag]) => isWhole || was.has(tag) || !now.has(tag))
    .flatMap(([tag, entry]) => (sameValue(entry, was.get(tag)) ? now.get(tag) : entry) ?? []);
  if (isWhole) return own;
  const lastPlace = [...now.keys()].findLast((tag) => was.has(tag));
  let next = 0;
  const placed = [...now].flatMap(([tag, entry]) =>
    was.has(tag) ? own.slice(next++, tag === lastPlace ? undefined : next) : [is.get(tag) ?? entry],
  );
  return lastPlace === undefined ? [...placed, ...own] : placed;
}

/** Entries without a tag are told apart by their type, and those that share one by their order. */
function byTag(entries: JsonList): ReadonlyMap<string, Json> {
  const counts = new Map<string, number>();
  return new Map(
    entries.map((entry) => {
      const tag = tagOf(entry) || `\n${jsonAt(entry, ["type"])}`;
      const count = (counts.get(tag) ?? 0) + 1;
      counts.set(tag, count);
      return [count === 1 ? tag : `${tag}\n${count}`, entry];
    }),
  );
}

/** Other tags for proxies that the user named like an entry that isn't shown, or so that they would be hidden. */
function freedTags(edited: JsonObject, shown: JsonObject, stored: JsonObject): ReadonlyMap<string, string> {
  const isUnseen = notIn(["", ...tagsIn(shown)]);
  const entries = new Map(allEntries(stored).map((entry) => [tagOf(entry), entry]));
  const clashes = (entry: JsonObject) => {
    const other = entries.get(tagOf(entry));
    if (!other) return hiddenTags.includes(tagOf(entry));
    return other.get("type") !== entry.get("type") || addressOf(other) !== addressOf(entry); // else it is that entry
  };
  const taken = new Set([...tagsIn(edited), ...tagsIn(stored).filter(isUnseen)]);
  const tags = allEntries(edited).filter(isRealProxy).filter(clashes).map(tagOf).filter(isUnseen);
  return new Map(tags.map((tag) => [tag, freeTag(tag, taken)]));
}

function withTags(config: JsonObject, newTags: ReadonlyMap<string, string>): JsonObject {
  if (newTags.size === 0) return config;
  const retag = (entry: Json) => {
    const tag = newTags.get(tagOf(entry));
    return tag !== undefined && isJsonObject(entry) && isRealProxy(entry) ? setAt(entry, ["tag"], tag) : entry;
  };
  const lists = entryLists.map((list): [string, Json] => [list, itemsIn(config, list).map(retag)]);
  return withReferences(new Map([...config, ...lists]), newTags);
}

const isRealProxy = (entry: JsonObject) =>
  isDirect(entry) ? isProxy(entry) && !isPlainDirect(entry) : hasProxyType(entry);

const isServer = (entry: JsonObject) => isProxy(entry) && !isDirect(entry) && !membersOf(entry);

function notIn(tags: readonly string[]) {
  const known = new Set(tags);
  return (tag: string) => !known.has(tag);
}
