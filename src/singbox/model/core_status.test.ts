/*
 * Checks which failure a stop turns into for a range of alerts, and that stops are compared by
 * their alert and message.
 */
import { expect, test } from "vitest";
import { sameValue } from "../../core/utils/same_value.ts";
import { type CoreAlert, CoreStopped, coreAlertOf } from "./core_status.ts";

// The first three rows expect no failure although a message is given. The last one takes the
// default branch, which joins alert and message to "startFailed - why".
test.each<[CoreAlert | undefined, string]>([
  [undefined, "undefined"],
  ["unknown", "undefined"],
  [coreAlertOf("an alert of a newer host"), "undefined"],
  ["emptyConfiguration", "ConnectionFailure.invalidConfig(message: why)"],
  ["requestVPNPermission", "ConnectionFailure.missingVpnPermission(message: why)"],
  ["requestNotificationPermission", "ConnectionFailure.missingNotificationPermission(message: why)"],
  ["serviceLost", "ConnectionFailure.serviceLost(message: why)"],
  ["startFailed", "ConnectionFailure.unexpected(error: startFailed - why, stackTrace: null)"],
])("a stop with the alert %s is the failure %s", (alert, failure) => {
  const stop = new CoreStopped(alert, "why");
  // A stop without a failure returns undefined, which String turns into "undefined".
  expect(String(stop.getCoreAlert())).toBe(failure);
  expect(sameValue(stop, new CoreStopped(alert, "why"))).toBe(true);
  expect(sameValue(stop, new CoreStopped(alert))).toBe(false);
});
