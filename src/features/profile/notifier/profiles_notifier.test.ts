/*
 * Tests moving and deleting profiles in an app started for the test, with the connection replaced
 * by a recorder. Two logs carry the evidence: shown gets the names in order whenever the list
 * changes, and steps gets deletions, the end of the tunnel and toasts in the order they happen.
 * Five profiles are made anew before each test and both logs emptied, so a test sees just its own
 * events.
 */
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { failure } from "../../../core/utils/result.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { profileDataSourceProvider } from "../data/profile_dao.ts";
import { type ProfileRepository, profileRepositoryProvider } from "../data/profile_repository.ts";
import { ProfileNotFoundFailure } from "../model/profile_failure.ts";
import { profilesNotifierProvider } from "./profiles_notifier.ts";

const device = createDevice();
const steps: string[] = [];
const app = await startForTest(device.connect(), [
  connectionNotifierProvider.overrideWith(() => ({
    build: () => null,
    endConnection: async () => void steps.push("end"),
  })),
]);
app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => steps.push(message));
const repository: ProfileRepository = await app.read(profileRepositoryProvider.future);
const shown: string[] = [];
app.listen(profilesNotifierProvider, (_, { value = [] }) => shown.push(value.map(({ name }) => name).join("")));
const profiles = app.read(profilesNotifierProvider.notifier);

beforeEach(async () => {
  vi.restoreAllMocks();
  const dao = app.read(profileDataSourceProvider);
  for (const { id } of profiles.state.value ?? []) await dao.deleteById(id);
  for (const [index, name] of [..."ABCDE"].entries()) {
    // A is the newest at 9 January and E the oldest at 5 January, so descending by lastUpdate
    // gives ABCDE. A is active and B pinned, which fixes the first two places.
    const lastUpdate = new Date(2026, 0, 9 - index);
    await dao.insert({ id: name, name, type: "local", active: name === "A", pinned: name === "B", lastUpdate });
  }
  await app.read(Preferences.profilesSort.notifier).update({ by: "lastUpdate", mode: "descending" });
  // The logs may be emptied only after the new list has arrived, or its late changes would count
  // as part of the test.
  await expect.poll(() => shown.at(-1)).toBe("ABCDE");
  shown.length = 0;
  steps.length = 0;
});
afterAll(async () => {
  app.dispose();
  await device.close();
});

// D pulled to 0 stops at 2, behind A and B; C pulled to 9 stops at the last place, 4. B is pinned
// and can't move, and there is no profile at 9, so the last two rows change nothing.
test.each([
  [3, 0, "ABDCE"],
  [2, 9, "ABDEC"],
  [1, 4, "ABCDE"],
  [9, 2, "ABCDE"],
])("a profile pulled from %i to %i stays where it is let go: %s", async (from, to, order) => {
  await profiles.reorder(from, to);
  // Leaves time for a late list from the database, which would show up as an extra order.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect([...new Set(shown)]).toEqual(order === "ABCDE" ? [] : [order]); // never the old order in between
  expect(app.read(Preferences.profilesSort).by).toBe(order === "ABCDE" ? "lastUpdate" : "manual");
});

test("a profile that moves faster than that can be stored never steps back", async () => {
  const reorder = repository.reorder.bind(repository);
  vi.spyOn(repository, "reorder")
    .mockImplementationOnce(reorder)
    .mockImplementationOnce(async (ids) => {
      // Holds the second store back until the first move is done, so the database gives ABCED
      // while ABECD is already shown. The variable is declared below but read only when the second
      // call comes.
      await first;
      await new Promise((resolve) => setTimeout(resolve, 50));
      return reorder(ids);
    });
  const first = profiles.reorder(4, 3);
  await profiles.reorder(3, 2);
  await new Promise((resolve) => setTimeout(resolve, 50));
  // Drops just repeats in a row, so a step back to an earlier order would remain and fail the
  // test.
  expect(shown.filter((order, i) => order !== shown[i - 1])).toEqual(["ABCED", "ABECD"]);
});

test("an order that can't be stored is taken back", async () => {
  vi.spyOn(repository, "reorder").mockResolvedValue(failure(new ProfileNotFoundFailure()));
  await profiles.reorder(4, 2);
  // E is shown at its new place at once, then the stored order returns.
  await expect.poll(() => [...new Set(shown)]).toEqual(["ABECD", "ABCDE"]);
  expect(steps).toHaveLength(1);
});

test("of several profiles the active one is deleted last, then its tunnel ends, and one that stays takes its place", async () => {
  const deleteById = repository.deleteById.bind(repository);
  vi.spyOn(repository, "deleteById").mockImplementation(async (id) => {
    steps.push(id);
    return id === "C" ? failure(new ProfileNotFoundFailure()) : deleteById(id);
  });
  await app.read(ConfigOptions.unblockerProfileId.notifier).update("A");
  await profiles.deleteProfiles((profiles.state.value ?? []).slice(0, 3));
  // C is logged before its deletion fails, so the run visibly goes on to A. The tunnel ends after
  // A is gone, and the toast counts two of three.
  expect(steps).toEqual(["B", "C", "A", "end", "2 of 3 profiles deleted"]);
  // The setting pointed to A; C is the first profile left and takes over.
  expect(app.read(ConfigOptions.unblockerProfileId)).toBe("C");
});
