import { isJsonList, isJsonObject, type Json, type JsonPath } from "./json.ts";

// Each of these gives a changed copy, which shares all that stayed. A path that isn't there changes nothing.

export function jsonAt(value: Json, path: JsonPath): Json | undefined {
  let part: Json | undefined = value;
  for (const key of path) part = childOf(part, key);
  return part;
}

export function changeAt(value: Json, path: JsonPath, change: (part: Json) => Json): Json {
  const [key, ...rest] = path;
  if (key === undefined) return change(value);
  const child = childOf(value, key);
  return child === undefined ? value : withChild(value, key, changeAt(child, rest, change));
}

/** Replaces a part; a member that its object lacks is added at the end. */
export function setAt(value: Json, path: JsonPath, part: Json): Json {
  return path.length ? changeParent(value, path, (parent, key) => withChild(parent, key, part)) : part;
}

/** Puts an item into a list, before the one that has this index now. */
export function insertAt(value: Json, path: JsonPath, item: Json): Json {
  return changeParent(value, path, (parent, key) =>
    isJsonList(parent) && typeof key === "number" ? parent.toSpliced(key, 0, item) : parent,
  );
}

export function removeAt(value: Json, path: JsonPath): Json {
  return changeParent(value, path, (parent, key) => {
    if (childOf(parent, key) === undefined) return parent;
    if (isJsonList(parent)) return parent.toSpliced(key as number, 1);
    return new Map([...(parent as ReadonlyMap<string, Json>)].filter(([name]) => name !== key));
  });
}

/** Moves an item within its list; `to` is its index afterwards. */
export function moveAt(value: Json, path: JsonPath, to: number): Json {
  return changeParent(value, path, (parent, from) => {
    const item = childOf(parent, from);
    return isJsonList(parent) && item !== undefined
      ? parent.toSpliced(from as number, 1).toSpliced(to, 0, item)
      : parent;
  });
}

/** The renamed member becomes the last one of its object. The whole has no name, and a taken name changes nothing. */
export function renameAt(value: Json, path: JsonPath, name: string): Json {
  const part = jsonAt(value, path);
  const target = [...path.slice(0, -1), name];
  if (part === undefined || path.length === 0 || jsonAt(value, target) !== undefined) return value;
  return setAt(removeAt(value, path), target, part);
}

function changeParent(value: Json, path: JsonPath, change: (parent: Json, key: string | number) => Json): Json {
  const key = path.at(-1);
  return key === undefined ? value : changeAt(value, path.slice(0, -1), (parent) => change(parent, key));
}

function childOf(parent: Json | undefined, key: string | number): Json | undefined {
  if (isJsonList(parent)) return typeof key === "number" ? parent[key] : undefined;
  return isJsonObject(parent) && typeof key === "string" ? parent.get(key) : undefined;
}

function withChild(parent: Json, key: string | number, child: Json): Json {
  if (isJsonList(parent)) return typeof key === "number" && key in parent ? parent.with(key, child) : parent;
  return isJsonObject(parent) && typeof key === "string" ? new Map(parent).set(key, child) : parent;
}
