/*
 * Lists the protocols a user can add and builds the starting entry for each from its template.
 * Strings under names that hold servers or secrets are emptied, other defaults such as ports stay,
 * and the tag is made unique.
 */
import { isJsonObject, type Json, type JsonObject } from "../../../core/json/json.ts";
import { outboundTemplates } from "../json_editor/outbound_templates.ts";
import { valueChoices } from "../json_editor/value_choices.ts";
import { type EntryList, freeTag, textIn } from "./config_entries.ts";

export interface Protocol {
  readonly type: string;
  readonly list: EntryList;
}

const outboundTypes = valueChoices["config.outbounds.type"] ?? [];

/** What a new entry can be. */
export const protocols: readonly Protocol[] = Array.from(outboundTemplates.keys(), (type) => ({
  type,
  list: outboundTypes.includes(type) ? "outbounds" : "endpoints",
}));

/** The user's own server and secrets are still to be filled in. */
export function newEntry(type: string, takenTags: ReadonlySet<string>): JsonObject {
  const template = outboundTemplates.get(type) ?? new Map<string, Json>([["type", type]]);
  const tag = freeTag(textIn(template, "tag") || `${type}-out`, takenTags);
  // A repeated name in a Map keeps its first position and takes the last value, so the free tag
  // lands where the template had its own.
  return new Map([...withoutSamples(template), ["tag", tag]]);
}

const isSample = (name: string) => /^(?:server|server_name|domains?|obfs)$|password|key|uuid|auth/i.test(name);

const withoutSamples = (members: JsonObject): JsonObject =>
  new Map(Array.from(members, ([name, value]) => [name, withoutSample(name, value)]));

function withoutSample(name: string, value: Json): Json {
  // Comes before the check of the name: `obfs` as an object keeps its type and loses only its
  // password.
  if (isJsonObject(value)) return withoutSamples(value);
  if (typeof value === "string" && isSample(name)) return "";
  return name === "domains" ? [] : value;
}
