import { expect, test } from "vitest";
import { generateProxySecret } from "./proxy_secret.ts";

test("a secret has groups that can be read aloud, and uses every character", () => {
  expect(generateProxySecret()).toMatch(/^[^\W_]{4}-[^\W_]{4}$/);
  const characters = new Set(generateProxySecret(10_000));
  expect([..."IOl01"].filter((character) => characters.has(character))).toEqual([]);
  expect(characters.size).toBe(57 + 1);
});
