import { expect, test } from "vitest";
import { parseJson } from "./parse_json.ts";
import { writeJson } from "./write_json.ts";

test("what is read is written again with every member in its place and every digit", () => {
  const text = `{"b":1.50,"10":-2E+3,"2":9007199254740993,"__proto__":{"x":[]},"":"\\u00e9\\n\\"","n":[null,true,false,{}]}`;
  expect(writeJson(parseJson(text))).toBe(text.replace("\\u00e9", "é"));
  expect(writeJson(parseJson(text), 2)).toBe(`{
  "b": 1.50,
  "10": -2E+3,
  "2": 9007199254740993,
  "__proto__": {
    "x": []
  },
  "": "é\\n\\"",
  "n": [
    null,
    true,
    false,
    {}
  ]
}`);
  expect(writeJson(parseJson('{"a":1,"b":2,"a":3}'))).toBe('{"a":3,"b":2}');
});

test("exactly what JSON allows is read", () => {
  const sample = ' {"a\\ud83d\\/" : [ -0.5e-7, 10, "\t" , true],\r\n"b":{"c":null} , "d":"\\"" } ';
  const outcome = (parse: (text: string) => unknown, text: string) => {
    try {
      parse(text);
      return "read";
    } catch (error) {
      return (error as Error).name;
    }
  };
  for (let at = 0; at <= sample.length; at++) {
    for (const put of ["", "0", ",", "}", '"', "\\", "\u00a0", "-", "e"]) {
      for (const length of [0, 1, 2]) {
        const text = sample.replace("\t", "t").slice(0, at) + put + sample.replace("\t", "t").slice(at + length);
        expect(`${text} ${outcome(parseJson, text)}`).toBe(`${text} ${outcome(JSON.parse, text)}`);
      }
    }
  }
  expect(outcome(parseJson, sample)).toBe("SyntaxError"); // a bare tab in a text
  expect(outcome(parseJson, "[".repeat(1_000_000))).toBe("SyntaxError");
});

test("a fault is told by its place, without a word of the text", () => {
  const reason = (text: string) => expect(() => parseJson(text));
  reason('{\n  "key": secret}').toThrow(/^Unexpected character in line 2, column 10$/);
  reason('{"key": "secret').toThrow(/^Unexpected end in line 1, column 16$/);
});
