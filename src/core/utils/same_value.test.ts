import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { ResponseSchema } from "../../korvanecore/generated/kcommon/common_pb.ts";
import { sameValue } from "./same_value.ts";

class Version {
  readonly text: string;
  constructor(text: string) {
    this.text = text;
  }
  equals(other: unknown) {
    return other instanceof Version && other.text.toLowerCase() === this.text.toLowerCase();
  }
}
class Service {
  name = "same fields, another service";
}

test.each<[string, unknown, unknown, boolean]>([
  ["NaN", Number.NaN, Number.NaN, true],
  ["64-bit integers", 2n ** 63n, 2n ** 63n, true],
  ["an integer and a 64-bit one", 1, 1n, false],
  ["null and an empty record", null, {}, false],
  ["a list and a record with its keys", ["x"], { 0: "x" }, false],
  ["nested records", { a: [{ b: new Date(5) }] }, { a: [{ b: new Date(5) }] }, true],
  ["records that differ deep down", { a: [{ b: new Date(5) }] }, { a: [{ b: new Date(6) }] }, false],
  ["an undefined field and another one", { a: undefined }, { b: undefined }, false],
  ["messages", create(ResponseSchema, { message: "x" }), create(ResponseSchema, { message: "x" }), true],
  ["messages that differ", create(ResponseSchema, { message: "x" }), create(ResponseSchema), false],
  ["a view of a longer buffer", new Uint8Array([9, 1, 2]).subarray(1), Buffer.from([1, 2]), true],
  ["bytes that differ", new Uint8Array([1, 2]), new Uint8Array([1, 3]), false],
  [
    "maps in another order",
    new Map([
      ["a", [1]],
      ["b", [2]],
    ]),
    new Map([
      ["b", [2]],
      ["a", [1]],
    ]),
    true,
  ],
  ["maps keyed by records", new Map([[{ id: 1 }, "x"]]), new Map([[{ id: 1 }, "x"]]), true],
  ["maps with another value", new Map([[{ id: 1 }, "x"]]), new Map([[{ id: 1 }, "y"]]), false],
  ["sets of records", new Set([{ id: 1 }, { id: 2 }]), new Set([{ id: 2 }, { id: 1 }]), true],
  ["sets with a member twice by value", new Set([{ id: 1 }, { id: 1 }]), new Set([{ id: 1 }, { id: 2 }]), false],
  ["instances with equals", new Version("1.0-RC"), new Version("1.0-rc"), true],
  ["instances without", new Service(), new Service(), false],
  ["functions", () => 1, () => 1, false],
])("%s", (_, a, b, same) => {
  expect(sameValue(a, b)).toBe(same);
  expect(sameValue(b, a)).toBe(same);
});
