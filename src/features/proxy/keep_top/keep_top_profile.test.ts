/*
 * Checks how the user's choices and the "keep-top" header together decide the count, whether the
 * core picks by its tests, and whether the choice is offered.
 */
import { expect, test } from "vitest";
import type { UserOverride } from "../../profile/model/user_override.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";

// A stored count wins over the header. A header of "-2" is not accepted and gives the default of
// 5, while a stored -2 counts. Countries make even -1 a matter for the tests; picks by hand rule
// them out.
test.each<[choices: UserOverride | null, header: string, keepTop: number, keepsTop: boolean, offeredFor30: boolean]>([
  [null, "", 5, true, false],
  [null, " 12 ", 12, true, true],
  [null, "-1", -1, false, true],
  [null, "-2", 5, true, false],
  [{ keepTop: 3 }, "12", 3, true, true],
  [{ keepTop: -1 }, "", -1, false, true],
  [{ keepTop: -1, keepTopCountries: ["DE"] }, "", -1, true, true],
  [{ keepTop: -2 }, "", -2, true, true],
  [{ keepTop: 3, keepTags: ["A"] }, "", 3, false, true],
  [{ keepTopTransports: ["ws"] }, "", 5, true, true],
])("%j with the header %j keeps the top %i: %s", (userOverride, header, keepTop, keepsTop, offeredFor30) => {
  const profile = { userOverride, populatedHeaders: { "keep-top": header } };
  expect(KeepTopProfile.keepTop(profile)).toBe(keepTop);
  expect(KeepTopProfile.keepsTop(profile)).toBe(keepsTop);
  expect(KeepTopProfile.offersKeepTop(profile, 30)).toBe(offeredFor30);
  // Above 50 proxies the choice is offered whatever the row says.
  expect(KeepTopProfile.offersKeepTop(profile, 51)).toBe(true);
});
