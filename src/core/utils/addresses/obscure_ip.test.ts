import { expect, test } from "vitest";
import { obscureIp } from "./obscure_ip.ts";

test.each([
  ["203.0.113.7", "203.*.*.7"],
  ["2001:db8::1", "2001:***::*"],
  ["::ffff:10.1.2.3", "::ffff:10.*.*.3"],
  ["", "*.*.*.*"],
])("the address %s is hidden as %s", (address, hidden) => {
  expect(obscureIp(address)).toBe(hidden);
});
