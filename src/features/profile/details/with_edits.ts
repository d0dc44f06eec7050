import { removeAt, setAt } from "../../../core/json/edit_json.ts";
import { isJsonList, isJsonObject, type Json, type JsonList, type JsonObject } from "../../../core/json/json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { entriesIn, entryLists, freeTag, itemsIn, type Rename, textIn } from "../config_editor/config_entries.ts";
import { withReferences } from "../config_editor/references.ts";
import { isProxy, readObject } from "./editable_config.ts";

/**
 * The stored configuration with what the user changed in the shown one. All else stays: what was not shown, and what an
 * update has brought since. The user can't repair what isn't shown, so that follows renamed and deleted proxies.
 */
export function withEdits(stored: string, shown: string, edited: string, renames: readonly Rename[] = []): string {
  const config = readObject(stored);
  const before = readObject(shown);
  const given = readObject(edited);
  if (!config || !before || !given) return edited;

  const shownTags = tagsIn(before);
  const freed = freedTags(given, tagsIn(config).filter(notIn(shownTags)));
  const after = withTags(given, freed);
  const fates = fatesOf(before, after, [...renames, ...Array.from(freed, ([from, to]) => ({ from, to }))]);
  const proxies = allEntries(after).filter(isServer).map(tagOf).filter(Boolean);
  // A tag that the edited configuration has means the entry that has it there, whichever had it before.
  const isFormer = notIn(tagsIn(after));
  const formerTags = new Map([...fates].filter(([tag]) => isFormer(tag)));

  const [now, was] = [followed(config, fates, proxies), followed(before, fates, proxies)];
  const is = followed(after, formerTags, proxies);
  const merged = entryLists.map((list): [string, Json] => [
    list,
    mergeEntries(itemsIn(now, list), itemsIn(was, list), itemsIn(is, list)),
  ]);
  return writeJson(new Map([...now, ...is, ...merged]), 2);
}

/** By the tag that a shown proxy had: its new one, or null when it was deleted. Those that kept theirs are left out. */
type Fates = ReadonlyMap<string, string | null>;

/** Renames in JSON aren't reported, so they are recognised by what has stayed the same. */
function fatesOf(before: JsonObject, after: JsonObject, renames: readonly Rename[]): Fates {
  const fates = new Map<string, string | null>();
  const tagged = (config: JsonObject) =>
    new Map(
      allEntries(config)
        .filter(tagOf)
        .map((entry) => [tagOf(entry), entry]),
    );
  const [olds, news] = [tagged(before), tagged(after)];
  type Mark = (entry: JsonObject) => string | undefined;
  function match(markOfOld: Mark, markOfNew = markOfOld) {
    const candidates = new Map(Array.from(news, ([tag, entry]) => [markOfNew(entry), tag]));
    candidates.delete(undefined);
    for (const [old, entry] of olds) {
      const tag = candidates.get(markOfOld(entry));
      if (tag === undefined || !news.delete(tag)) continue;
      olds.delete(old);
      if (tag !== old) fates.set(old, tag);
    }
  }
  match((old) => lastTagOf(tagOf(old), renames), tagOf);
  match(tagOf);
  match((entry) => writeJson(removeAt(entry, ["tag"])));
  match(addressOf);
  for (const old of olds.keys()) fates.set(old, null);
  return fates;
}

/** None when another proxy took the tag, which it can only do once this one is gone. */
function lastTagOf(first: string, renames: readonly Rename[]): string | undefined {
  let tag = first;
  for (const { from, to } of renames) {
    if (tag === to) return undefined;
    if (tag === from) tag = to;
  }
  return tag;
}

const addressOf = (entry: JsonObject) =>
  entry.has("server") ? writeJson(["type", "server", "server_port"].map((name) => entry.get(name) ?? null)) : undefined;

/**
 * What went through a deleted proxy goes through the first one that is left, since without a reference it might go out
 * unprotected. Only the detour of a proxy stays: the user sees it, and the engine says what it lacks.
 */
function followed(config: JsonObject, fates: Fates, proxies: readonly string[]): JsonObject {
  if (fates.size === 0) return config;
  const renamed = new Map([...fates].filter((fate): fate is [string, string] => fate[1] !== null));
  const redirected = new Map(Array.from(fates, ([old, tag]) => [old, tag ?? proxies[0] ?? old]));
  const isDeleted = (tag: Json | undefined) => typeof tag === "string" && fates.get(tag) === null;
  const follow = (entry: Json, list: string) =>
    withSomeMembers(
      withReferences(withoutMembers(entry, isDeleted), isProxy(entry) ? renamed : redirected, list),
      proxies,
    );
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

/** The engine refuses a group without members. */
const withSomeMembers = (group: Json, proxies: readonly string[]): Json =>
  membersOf(group)?.length === 0 ? setAt(group, ["outbounds"], proxies) : group;

function membersOf(group: Json): JsonList | undefined {
  const members = isJsonObject(group) ? group.get("outbounds") : undefined;
  return isJsonList(members) ? members : undefined;
}

/** The user's entries fill the places of the shown ones: the engine sends traffic to the first entry by default. */
function mergeEntries(stored: JsonList, before: JsonList, after: JsonList): JsonList {
  const [now, was] = [byTag(stored), byTag(before)];
  const own = [...byTag(after)].flatMap(
    ([tag, entry]) => (sameValue(entry, was.get(tag)) ? now.get(tag) : entry) ?? [],
  );
  const lastPlace = [...now.keys()].findLast((tag) => was.has(tag));
  let next = 0;
  const placed = [...now].flatMap(([tag, entry]) =>
    was.has(tag) ? own.slice(next++, tag === lastPlace ? undefined : next) : [entry],
  );
  return lastPlace === undefined ? [...placed, ...own] : placed;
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

/** Other tags for entries that the user named like one that isn't shown. */
function freedTags(edited: JsonObject, unseen: readonly string[]): ReadonlyMap<string, string> {
  const own = new Set(tagsIn(edited));
  const taken = new Set([...own, ...unseen]);
  return new Map(unseen.filter((tag) => tag && own.has(tag)).map((tag) => [tag, freeTag(tag, taken)]));
}

function withTags(config: JsonObject, newTags: ReadonlyMap<string, string>): JsonObject {
  if (newTags.size === 0) return config;
  const retag = (entry: Json) => {
    const tag = newTags.get(tagOf(entry));
    return tag === undefined ? entry : setAt(entry, ["tag"], tag);
  };
  const lists = entryLists.map((list): [string, Json] => [list, itemsIn(config, list).map(retag)]);
  return withReferences(new Map([...config, ...lists]), newTags);
}

const isServer = (entry: JsonObject) => isProxy(entry) && entry.get("type") !== "direct" && !membersOf(entry);

const allEntries = (config: JsonObject) => entryLists.flatMap((list) => entriesIn(config, list));

const tagOf = (entry: Json) => (isJsonObject(entry) ? textIn(entry, "tag") : "");

const tagsIn = (config: JsonObject) => allEntries(config).map(tagOf);

function notIn(tags: readonly string[]) {
  const known = new Set(tags);
  return (tag: string) => !known.has(tag);
}
