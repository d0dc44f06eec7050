import {
  isJsonList,
  isJsonObject,
  type Json,
  type JsonList,
  type JsonObject,
  type JsonPath,
} from "../../../core/json/json.ts";

/** One row of the tree: a part of the document, with its own parts below it while it is expanded. */
export interface TreeRow {
  readonly parent: TreeRow | undefined;
  readonly key: string | number;
  readonly value: Json;
  readonly isExpanded: boolean;
}

/** Only rows in sight need to know theirs. */
export const pathOf = ({ parent, key }: TreeRow): JsonPath => (parent ? [...pathOf(parent), key] : []);

export const isParent = (value: Json | undefined): value is JsonList | JsonObject =>
  isJsonList(value) || isJsonObject(value);

/** Tells every path from every other one, whatever the names in it. */
export const idOf = (path: JsonPath) => path.map(idOfKey).join("");
const idOfKey = (key: string | number) => `,${JSON.stringify(key)}`;

/** The kind of a place rather than one place: all entries of a list have the same. */
export const keyPathOf = (path: JsonPath) => ["config", ...path.filter((key) => typeof key === "string")].join(".");

export function visibleRows(data: Json, expanded: ReadonlySet<string>): readonly TreeRow[] {
  const rows: TreeRow[] = [];
  const add = (parent: TreeRow | undefined, key: string | number, value: Json, id: string) => {
    const row = { parent, key, value, isExpanded: isParent(value) && expanded.has(id) };
    rows.push(row);
    if (!isParent(value) || !row.isExpanded) return;
    for (const [key, part] of value.entries()) add(row, key, part, isParent(part) ? id + idOfKey(key) : "");
  };
  add(undefined, "config", data, "");
  return rows;
}

export function expandAllObjects(data: Json): ReadonlySet<string> {
  const expanded = new Set<string>();
  const add = (value: Json, id: string) => {
    if (!isParent(value)) return;
    expanded.add(id);
    for (const [key, part] of value.entries()) add(part, id + idOfKey(key));
  };
  add(data, "");
  return expanded;
}

/** Also expands all that a part lies in. */
export function updateParentObjects(expanded: ReadonlySet<string>, path: JsonPath): ReadonlySet<string> {
  return new Set([...expanded, ...path.map((_, depth) => idOf(path.slice(0, depth)))]);
}

/** When an item leaves its list, the ones behind it move up and stay as they were. */
export function withoutItem(expanded: ReadonlySet<string>, path: JsonPath): ReadonlySet<string> {
  const removed = path.at(-1);
  const list = `${idOf(path.slice(0, -1))},`;
  return new Set(
    [...expanded].flatMap((id) => {
      if (typeof removed !== "number" || !id.startsWith(list)) return [id];
      const index = Number.parseInt(id.slice(list.length), 10);
      if (index === removed) return [];
      return index < removed ? [id] : [list + (index - 1) + id.slice(list.length + String(index).length)];
    }),
  );
}
