/*
 * Checks that stored choices of versions 1 to 3 can be read, that writing and reading them agree,
 * and that malformed text throws.
 */
import { expect, test } from "vitest";
import { UserOverride } from "./user_override.ts";

// A missing version counts as 1, where `enablePsiphon` wins over `enableWarp`; from version 2 on
// both are ignored.
test.each([
  ['{"enableWarp":true,"enablePsiphon":true}', { extraSecurity: "psiphon" }],
  ['{"version":2,"enableWarp":true,"keepTop":7.9}', { keepTop: 7 }],
  [
    '{"version":3,"name":null,"keepTags":["a"],"adminPreference":"sometimes"}',
    { keepTags: ["a"], adminPreference: "unset" },
  ],
])("reads the choices of every version: %s", (stored, choices) => {
  expect(UserOverride.fromStr(stored)).toEqual(choices);
});

test("choices come back as they were stored, in a text that other versions of the app know", () => {
  const choices: UserOverride = { name: "Home", isAutoUpdateDisable: true, keepTopQuick: false, keepTopPinned: ["§"] };
  const stored = UserOverride.toStr(choices);
  expect(stored).toBe(
    '{"version":3,"name":"Home","isAutoUpdateDisable":true,"updateInterval":null,"extraSecurity":null,' +
      '"enableFragment":null,"keepTop":null,"keepTopQuick":false,"keepTopFirstFound":null,"keepTopCountries":null,' +
      '"keepTopProtocols":null,"keepTopTransports":null,"keepTopPinned":["§"],"keepTags":null,"adminPreference":"unset"}',
  );
  // Choices stored as null are left out again, but `adminPreference` was stored as "unset" and so
  // comes back.
  expect(UserOverride.fromStr(stored)).toEqual({ ...choices, adminPreference: "unset" });
});

// The JSON text `null` throws, whereas a null argument would give null.
test.each(["{", "null", "[]", '{"name":1}', '{"keepTags":"a"}'])("refuses %s", (stored) => {
  expect(() => UserOverride.fromStr(stored)).toThrow();
});
