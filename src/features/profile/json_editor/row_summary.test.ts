/*
 * Checks the summary of collapsed values, including the cut after 20 characters: `{n: [1.0, {a:
 * null}]}` has 21, so its last brace gives way to dots.
 */
import { expect, test } from "vitest";
import { parseJson } from "../../../core/json/parse_json.ts";
import { rowSummary } from "./row_summary.ts";

test.each([
  ['{"type":"vless","tag":"proxy-a","server":"a"}', "{vless [proxy-a]}"],
  ['{"type":"ws","path":"/","n":[1.0,true]}', "{ws [{type: ws, path: /, ...]}"],
  ['{"n":[1.0,{"a":null}]}', "{ [{n: [1.0, {a: null}]...]}"],
  ['{"a":[]}', "{ [{a: []}]}"],
  ["[1,2]", "[2]"],
])("%s is summed up as %s", (json, summary) => {
  expect(rowSummary(parseJson(json), false)).toBe(summary);
});
