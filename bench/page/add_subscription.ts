/*
 * Gives the benchmark two globals, one that adds a subscription by its address and one that tells
 * the longest task so far. The core is set up before they are assigned, so whoever waits for them
 * waits for that too.
 */
import { connectToDevice } from "../../src/core/platform/connect_to_device.ts";
import { valueOrThrow } from "../../src/core/utils/result.ts";
import { profileRepositoryProvider } from "../../src/features/profile/data/profile_repository.ts";
import { korvaneCoreServiceProvider } from "../../src/korvanecore/korvane_core_service_provider.ts";
import { startForTest } from "../../testing/start_for_test.ts";

const app = await startForTest(await connectToDevice());
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);

/**
 * Stays 0 until a long task is reported; those from before the observer began don't count.
 */
let longest = 0;
new PerformanceObserver((tasks) => {
  longest = Math.max(longest, ...tasks.getEntries().map(({ duration }) => duration));
}).observe({ type: "longtask" });

Object.assign(globalThis, {
  async addSubscription(url: string) {
    valueOrThrow(await profiles.upsertRemote(url));
  },
  /** In milliseconds; the browser tells only of tasks from 50 on. */
  longestTask: () => longest || "less than 50",
});
