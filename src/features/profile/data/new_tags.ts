import type { JsonObject } from "@bufbuild/protobuf";
import { runInWorker } from "../../../core/utils/async/worker_task.ts";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { baseTag } from "../../../singbox/model/outbound_tags.ts";
import type { Rename } from "../config_editor/config_entries.ts";
import { lastTagOf, type Mark, successorsOf } from "../details/successors.ts";
import { profileProxies } from "../model/profile_proxy.ts";
import type { UserOverride } from "../model/user_override.ts";

export interface ContentChange {
  readonly before: Uint8Array;
  readonly after: Uint8Array;
  /** For an edit by the user; all other content comes from a provider. */
  readonly renames?: readonly Rename[] | undefined;
}

/** How a profile's proxies are called after its content has changed. */
export interface NewTags {
  readonly all: ReadonlySet<string>;
  /** By the former tags of those that are called otherwise now. */
  readonly renamed: ReadonlyMap<string, string>;
}

/** None when the new content is protected, so that nobody can tell. */
export function findNewTags({ before, after, renames }: ContentChange): NewTags | null {
  const [olds, news] = [proxiesIn(before), proxiesIn(after)];
  if (!news) return null;
  const successors = successorsOf(olds ?? [], news, renames ? marksOfEdit(renames) : marksOfUpdate);
  const pairs = Array.from(successors, ([old, next]) => [tagOf(old), tagOf(next)] as const);
  return { all: new Set(news.map(tagOf)), renamed: new Map(pairs.filter(([old, next]) => old !== next)) };
}

/** Thousands of proxies take a while. Outside of a page there are no workers. */
export const readNewTags = async (change: ContentChange): Promise<NewTags | null> =>
  typeof Worker === "undefined"
    ? findNewTags(change)
    : runInWorker(new Worker(new URL("./new_tags_worker.ts", import.meta.url), { type: "module" }), change);

/** None for a proxy that is gone. A running core may add something to the tag that the configuration has. */
export function tagByNow(newTags: NewTags, tag: string): string | undefined {
  const { all, renamed } = newTags;
  const present = renamed.get(tag) ?? (all.has(tag) ? tag : undefined);
  const base = baseTag(tag);
  if (present !== undefined || base === tag) return present;
  const presentBase = tagByNow(newTags, base);
  return presentBase && presentBase + tag.slice(tag.indexOf(" § "));
}

/** The choices with the new tags of the picked proxies. One that is gone stays among them, since it may come back. */
export function withNewTags(choices: UserOverride, newTags: NewTags): UserOverride {
  const follow = (tags?: readonly string[]) => tags && [...new Set(tags.map((tag) => tagByNow(newTags, tag) ?? tag))];
  return { ...choices, keepTopPinned: follow(choices.keepTopPinned), keepTags: follow(choices.keepTags) };
}

function proxiesIn(content: Uint8Array): readonly JsonObject[] | undefined {
  const text = decodeTextBytes(content);
  const config = tryParsePlainJson(text);
  if (!isPlainObject(config)) return undefined;
  const tags = new Set(profileProxies(text).map(({ tag }) => tag));
  const { outbounds = [], endpoints = [] } = config;
  return [outbounds, endpoints]
    .flat()
    .filter(isPlainObject)
    .filter((entry) => tags.has(tagOf(entry)));
}

const tagOf = ({ tag }: JsonObject) => String(tag ?? "");
const contentOf = ({ tag, ...rest }: JsonObject) => JSON.stringify(rest);
const addressOf = ({ type, server, server_port: port }: JsonObject) =>
  server === undefined ? undefined : JSON.stringify([type, server, port]);

/** The core numbers the proxies of a subscription, so a tag may mean another one each time. */
const nameOf = (entry: JsonObject) => baseTag(tagOf(entry));
const withName = (mark: (entry: JsonObject) => string | undefined) => (entry: JsonObject) =>
  mark(entry) && nameOf(entry) + mark(entry);

const marksOfUpdate: readonly Mark<JsonObject>[] = [
  [withName(contentOf)],
  [contentOf],
  [withName(addressOf)],
  [nameOf],
  [addressOf],
];

const marksOfEdit = (renames: readonly Rename[]): readonly Mark<JsonObject>[] => [
  [(old) => lastTagOf(tagOf(old), renames), tagOf],
  [tagOf],
  [contentOf],
  [addressOf],
];
