/*
 * Checks that each expression is read as the expected mode and text, and that writing these back
 * gives the same expression.
 */
import { expect, it } from "vitest";
import { ProxyFilter, type ProxyFilterMode } from "./proxy_filter.ts";

it.each<[expression: string, ProxyFilterMode, text: string]>([
  ["", "all", ""],
  ["germany", "contains", "germany"],
  ["a\\.b\\\\", "contains", "a.b\\"],
  ["^Germany 1$", "exact", "Germany 1"],
  ["^\\[DE\\] 1\\+$", "exact", "[DE] 1+"],
  ["🇩🇪|germany", "regex", "🇩🇪|germany"],
  ["^a\\$", "regex", "^a\\$"],
  ["^$", "regex", "^$"],
  ["^de", "regex", "^de"],
  ["a\\d", "regex", "a\\d"],
])("shows %j as %s %j, and writes it the same way", (expression, mode, text) => {
  expect(ProxyFilter.parse(expression)).toEqual({ mode, text });
  // The spaces around the text must not reach the expression, as `toRegex` trims first.
  expect(ProxyFilter.toRegex({ mode, text: ` ${text} ` })).toBe(expression);
});
