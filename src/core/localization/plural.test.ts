/*
 * Checks choosePlural by giving it forms whose texts are their own names, so that the result tells
 * which form was chosen.
 */
import { expect, test } from "vitest";
import { choosePlural } from "./plural.ts";

const allForms = { zero: "zero", one: "one", two: "two", few: "few", many: "many", other: "other" };
/**
 * With no zero form, a count of 0 takes "one" in French and "other" in the other languages tested.
 */
const withoutZero = { one: "one", few: "few", many: "many", other: "other" };

// Russian 101 is "one" but 111 is "many", because 111 % 100 is 11, a teen. In the last row 2 asks
// for "few" and 5 for "many"; both are absent, so "other" steps in.
test.each([
  ["en", allForms, { zero: [0], one: [1], other: [2, 11, 21, 1.5] }],
  ["en", withoutZero, { one: [1], other: [0, 2] }],
  ["be", withoutZero, { one: [1], other: [0, 2, 21] }],
  ["it", withoutZero, { one: [1], other: [0, 1.5, 2, 1_000_000] }],
  ["fr", allForms, { zero: [0], one: [1, 1.5], many: [1_000_000, 2_000_000], other: [2, 21, 1_000_001] }],
  ["fr", withoutZero, { one: [0, 1] }],
  ["ar", allForms, { zero: [0], one: [1], two: [2], few: [3, 10, 103], many: [11, 99, 111], other: [100, 101, 202] }],
  ["ru", allForms, { zero: [0], one: [1, 21, 101], few: [2, 24], many: [5, 11, 12, 14, 20, 100, 111], other: [1.5] }],
  ["uk", withoutZero, { one: [31], few: [3, 23], many: [13, 25], other: [0] }],
  ["ru", { one: "one", other: "other" }, { one: [21], other: [2, 5] }],
])("%s counts in %j", (language, forms, expected) => {
  for (const [form, counts] of Object.entries(expected)) {
    // The count is passed as the message, since a row holds several and the failure should name
    // the one.
    for (const count of counts) expect(choosePlural(language, count, forms), String(count)).toBe(form);
  }
});
