/*
 * Works out which choices a menu offers for a JSON value, from its type and its place in the
 * document. `nodeMenu` only builds data: `JsonEditorState.onSelected` takes the picked
 * `NodeChoice` and tells by its `kind` whether to delete the part, merge members into it or add
 * `value` to it.
 */
import { isJsonList, isJsonObject, type Json, type JsonObject, type JsonPath } from "../../../core/json/json.ts";
import { keyPathOf } from "./json_tree.ts";
import { memberTemplates, outboundTemplates } from "./outbound_templates.ts";

export type NodeChoice =
  | { readonly name: string; readonly kind: PlainKind | "template"; readonly value: Json }
  | { readonly name: string; readonly kind: "members"; readonly members: JsonObject }
  | { readonly name: "Delete"; readonly kind: "delete" };

type PlainKind = "string" | "num" | "bool" | "map" | "list";

interface NodeMenu {
  readonly header?: "Insert" | "Append";
  readonly groups: readonly (readonly NodeChoice[])[];
}

/**
 * Each pick hands out the same `Map` or array, so an edit has to build new containers and leave
 * these unchanged.
 */
const plainValues: readonly NodeChoice[] = [
  { name: "String", kind: "string", value: "" },
  { name: "Number", kind: "num", value: { digits: "0" } },
  { name: "Boolean", kind: "bool", value: false },
  { name: "object", kind: "map", value: new Map() },
  { name: "List", kind: "list", value: [] },
];
const entries: readonly NodeChoice[] = Array.from(outboundTemplates, ([name, value]) => ({
  name,
  kind: "template",
  value,
}));
const deletion: readonly NodeChoice[] = [{ name: "Delete", kind: "delete" }];

/** What can be done with a part of the document. */
export function nodeMenu(value: Json, path: JsonPath): NodeMenu {
  // List indexes drop out: the path `["outbounds", 0]` gives `config.outbounds`, so the entries of
  // that list share their templates.
  const place = keyPathOf(path);
  if (isJsonObject(value)) {
    const members = Array.from(
      memberTemplates[place] ?? [],
      ([name, members]) => ({ name, kind: "members", members }) as const,
    );
    return { header: "Insert", groups: [members, plainValues, deletion] };
  }
  if (!isJsonList(value)) return { groups: [deletion] };
  const isEntryList = place === "config.outbounds" || place === "config.endpoints";
  return { header: "Append", groups: isEntryList ? [entries] : [plainValues, deletion] };
}
