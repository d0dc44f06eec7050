import { jsonAt, setAt } from "../../../core/json/edit_json.ts";
import { isJsonObject, type Json, type JsonObject } from "../../../core/json/json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { entriesIn, tagOf, tagsIn } from "../config_editor/config_entries.ts";
import { isDirectType, isPlainDirect as isPlain } from "../model/plain_direct.ts";
import { ProfileInvalidConfigFailure } from "../model/profile_failure.ts";
import { isProxy } from "./editable_config.ts";

export const isDirect = (entry: JsonObject) =>
  isDirectType(entry.get("type"), jsonAt(entry, ["xray_outbound_raw", "protocol"]));

/** The others aren't converted, since there may be thousands. */
export const isPlainDirect = (entry: JsonObject) => isDirect(entry) && isPlain(JSON.parse(writeJson(entry)));

/**
 * Whoever picks a proxy, or sends traffic to one, relies on it. So no direct outbound may join them: those that were
 * stored so may stay, under their `newTags` too, but never in the place of a hidden entry. Nor may they be all that is
 * left to carry the traffic.
 */
export function refuseDirectTraffic(
  edited: JsonObject,
  stored: JsonObject,
  newTags: ReadonlyMap<string, string | null>,
): void {
  const [had, has] = [shownIn(stored), shownIn(edited)];
  if (has.every(isPlainDirect) && !had.every(isPlainDirect)) throw refusal("no server is left");
  const known = new Set(had.filter(isPlainDirect).map((entry) => newTags.get(tagOf(entry)) ?? tagOf(entry)));
  for (const entry of entriesIn(stored, "outbounds")) if (!isProxy(entry)) known.delete(tagOf(entry));
  const added = has.find((entry) => isPlainDirect(entry) && !known.has(tagOf(entry)));
  if (added) throw refusal(`"${tagOf(added)}" is direct and no proxy: name it "direct" or "bypass"`);
}

const refusal = (message: string) => new ProfileInvalidConfigFailure({ message });

const shownIn = (config: JsonObject) => [
  ...entriesIn(config, "outbounds").filter(isProxy),
  ...entriesIn(config, "endpoints"),
];

/**
 * Without "route.final" the first outbound gets the traffic. If a direct one has come to stand there, and it was neither
 * stored so nor typed as a hidden entry, the traffic goes to `proxy`.
 */
export function withSafeDefault(merged: JsonObject, stored: JsonObject, typed: JsonObject, proxy?: string): Json {
  const first = defaultOf(merged);
  if (!first || !goesDirect(first) || !proxy) return merged;
  const isTyped = !isProxy(first) && tagsIn(typed).includes(tagOf(first));
  const meant = isTyped ? entriesIn(typed, "outbounds")[0] : defaultOf(stored);
  if (meant && goesDirect(meant)) return merged;
  const route = merged.get("route");
  return setAt(merged, ["route"], setAt(isJsonObject(route) ? route : new Map(), ["final"], proxy));
}

const goesDirect = (entry: JsonObject) => (isProxy(entry) ? isPlainDirect(entry) : isDirect(entry));

const defaultOf = (config: JsonObject) =>
  jsonAt(config, ["route", "final"]) ? undefined : entriesIn(config, "outbounds")[0];
