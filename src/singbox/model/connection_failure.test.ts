/*
 * Checks the message that missingConfig builds without an error, with one that has a title and a
 * text, and with one that has only a title.
 */
import { expect, test } from "vitest";
import { english } from "../../core/localization/translations.ts";
import { MissingWarpLicense, missingConfig, UnexpectedConnectionFailure } from "./connection_failure.ts";

test("a missing configuration says why it could not be downloaded again", () => {
  const text = "This profile's configuration is missing. Update the profile, or add it again.";
  expect(missingConfig(english).message).toBe(text);
  expect(missingConfig(english, { error: new MissingWarpLicense() }).message).toBe(
    `${text}\n\nWARP license required\nThis profile uses WARP. Accept the WARP license to continue.`,
  );
  // Created without an error, this failure presents no text, so the message ends with the title.
  expect(missingConfig(english, { error: new UnexpectedConnectionFailure() }).message).toBe(
    `${text}\n\nUnexpected failure`,
  );
});
