import { jsonAt, setAt } from "../../../core/json/edit_json.ts";
import { isJsonObject, type Json, type JsonObject } from "../../../core/json/json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { entriesIn, tagOf, tagsIn } from "../config_editor/config_entries.ts";
import { hidesItself } from "../data/serverless.ts";
import { ProfileInvalidConfigFailure } from "../model/profile_failure.ts";
import { isProxy } from "./editable_config.ts";

/** An "xray" entry wraps an outbound of any protocol, the direct one included. */
export const isDirect = (entry: JsonObject) =>
  entry.get("type") === "direct" || jsonAt(entry, ["xray_outbound_raw", "protocol"]) === "freedom";

/** With a trick that hides its connections, a direct outbound is meant as a proxy: one without a server. */
export const isPlainDirect = (entry: JsonObject) =>
  entry.get("type") === "direct" && !hidesItself(JSON.parse(writeJson(entry)));

/**
 * The engine takes every shown entry for a proxy, and a direct one would be the fastest. Those that were stored so may
 * stay, under their `newTags` too, but never in the place of a hidden entry. Without any proxy, only the direct
 * outbounds would be left to carry the traffic.
 */
export function refuseDirectTraffic(
  edited: JsonObject,
  stored: JsonObject,
  newTags: ReadonlyMap<string, string | null>,
): void {
  const [had, has] = [shownIn(stored), shownIn(edited)];
  if (has.length === 0 && had.length > 0) throw refusal("no server is left");
  const known = new Set(had.filter(isDirect).map((entry) => newTags.get(tagOf(entry)) ?? tagOf(entry)));
  for (const entry of entriesIn(stored, "outbounds")) if (!isProxy(entry)) known.delete(tagOf(entry));
  const added = has.find((entry) => isPlainDirect(entry) && !known.has(tagOf(entry)));
  if (added) throw refusal(`"${tagOf(added)}" is direct, but would count as a proxy: name it "direct" or "bypass"`);
}

const refusal = (message: string) => new ProfileInvalidConfigFailure({ message });

const shownIn = (config: JsonObject) => [
  ...entriesIn(config, "outbounds").filter(isProxy),
  ...entriesIn(config, "endpoints"),
];

/**
 * Without "route.final" the first outbound gets the traffic. If a hidden direct one has come to stand there, and it was
 * neither typed nor stored so, the traffic goes to `proxy`.
 */
export function withSafeDefault(merged: JsonObject, stored: JsonObject, typed: JsonObject, proxy?: string): Json {
  const first = defaultOf(merged);
  if (!first || !isDirect(first) || isProxy(first) || !proxy) return merged;
  const meant = tagsIn(typed).includes(tagOf(first)) ? entriesIn(typed, "outbounds")[0] : defaultOf(stored);
  if (meant && tagOf(meant) === tagOf(first)) return merged;
  const route = merged.get("route");
  return setAt(merged, ["route"], setAt(isJsonObject(route) ? route : new Map(), ["final"], proxy));
}

const defaultOf = (config: JsonObject) =>
  jsonAt(config, ["route", "final"]) ? undefined : entriesIn(config, "outbounds")[0];
