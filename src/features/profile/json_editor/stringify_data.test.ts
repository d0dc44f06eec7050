/*
 * Pins the exact layout of the text view: a nested object or list keeps its indentation after a
 * name, an empty one still takes two lines, and `1.0` keeps its digits.
 */
import { expect, test } from "vitest";
import { parseJson } from "../../../core/json/parse_json.ts";
import { stringifyData } from "./stringify_data.ts";

test("each part has a line of its own, and the text parses to the same value", () => {
  const value = parseJson('{"a":{"b":1},"c":[1.0,"x\\n\\""],"d":{},"e":[[],{"f":null}]}');
  const text = stringifyData(value);
  expect(text).toBe(`{
  "a":   {
    "b": 1
  },
  "c":   [
    1.0,
    "x\\n\\""
  ],
  "d":   {
  },
  "e":   [
    [
    ],
    {
      "f": null
    }
  ]
}`);
  expect(parseJson(text)).toEqual(value);
});
