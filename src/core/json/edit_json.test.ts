import { expect, test } from "vitest";
import { changeAt, insertAt, jsonAt, moveAt, removeAt, renameAt, setAt } from "./edit_json.ts";
import type { Json } from "./json.ts";
import { parseJson } from "./parse_json.ts";
import { writeJson } from "./write_json.ts";

const before = '{"b":1,"10":[{"x":1},{"x":2},{"x":3}],"a":{"y":0}}';

test.each<[what: string, edit: (value: Json) => Json, after: string]>([
  ["replaces in place", (it) => setAt(it, ["b"], "new"), '{"b":"new","10":[{"x":1},{"x":2},{"x":3}],"a":{"y":0}}'],
  ["replaces the whole", (it) => setAt(it, [], "new"), '"new"'],
  ["adds a member", (it) => setAt(it, ["a", "z"], null), '{"b":1,"10":[{"x":1},{"x":2},{"x":3}],"a":{"y":0,"z":null}}'],
  ["inserts", (it) => insertAt(it, ["10", 1], true), '{"b":1,"10":[{"x":1},true,{"x":2},{"x":3}],"a":{"y":0}}'],
  ["appends", (it) => insertAt(it, ["10", 3], true), '{"b":1,"10":[{"x":1},{"x":2},{"x":3},true],"a":{"y":0}}'],
  ["removes an item", (it) => removeAt(it, ["10", 0]), '{"b":1,"10":[{"x":2},{"x":3}],"a":{"y":0}}'],
  ["removes a member", (it) => removeAt(it, ["10"]), '{"b":1,"a":{"y":0}}'],
  ["moves down", (it) => moveAt(it, ["10", 0], 2), '{"b":1,"10":[{"x":2},{"x":3},{"x":1}],"a":{"y":0}}'],
  ["moves up", (it) => moveAt(it, ["10", 2], 0), '{"b":1,"10":[{"x":3},{"x":1},{"x":2}],"a":{"y":0}}'],
  ["renames", (it) => renameAt(it, ["b"], "c"), '{"10":[{"x":1},{"x":2},{"x":3}],"a":{"y":0},"c":1}'],
  ["keeps both members when a name is taken", (it) => renameAt(it, ["b"], "10"), before],
  ["can't rename the whole", (it) => renameAt(it, [], "c"), before],
  ["changes", (it) => changeAt(it, ["10", 1, "x"], () => []), '{"b":1,"10":[{"x":1},{"x":[]},{"x":3}],"a":{"y":0}}'],
])("%s", (_, edit, after) => {
  const value = parseJson(before);
  expect(writeJson(edit(value))).toBe(after);
  expect(writeJson(value)).toBe(before);
});

test("a path that isn't there, or no longer, changes nothing", () => {
  const value = parseJson(before);
  for (const path of [
    ["c", "x"],
    ["10", 7],
    ["10", "0"],
    ["b", 0],
    ["a", 0],
  ]) {
    const name = path.at(-1) as string;
    expect(jsonAt(value, path)).toBeUndefined();
    for (const edit of [removeAt, (it: Json) => moveAt(it, path, 0), (it: Json) => renameAt(it, path, `${name}!`)]) {
      expect(edit(value, path)).toEqual(value);
    }
  }
  expect(setAt(value, ["10", 7], null)).toEqual(value);
});
