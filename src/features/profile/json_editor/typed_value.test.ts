/*
 * Checks how text typed into a JSON cell becomes a value, given the cell's path and the value it
 * had before.
 */
import { expect, test } from "vitest";
import type { JsonPath } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { typedValue } from "./typed_value.ts";

// A number before lets ۸۴۴۳ be read as 8443, while "1." fits no number pattern and stays text.
test.each<[name: string | JsonPath, before: string, typed: string, after: string]>([
  ["server_port", '"443"', " 1080 ", "1080"],
  ["id", "1", "9007199254740993", "9007199254740993"],
  ["id", "1", "+007.50", "7.50"],
  ["id", "443", "۸۴۴۳", "8443"],
  ["id", "1", "-0", "-0"],
  ["id", "1", "0x1F", "31"],
  ["id", "1", "1e5", "1e5"],
  ["id", "1", "1.", '"1."'],
  ["id", "null", "Infinity", '"Infinity"'],
  ["password", '"secret"', "12345678", '"12345678"'],
  ["detour", '""', "1", '"1"'],
  [["host", 0], '"a.example"', "1", '"1"'],
  ["version", "5", "4", "4"],
])("%j, which was %s, becomes %j", (name, before, typed, after) => {
  // For the path ending in "host", 0 the nearest text key, "host", decides, not the index.
  const value = typedValue(typed, ["outbounds", 0, ...[name].flat()], parseJson(before));
  expect(writeJson(parseJson(writeJson(value)))).toBe(after);
});
