import { connectToDevice } from "../../src/core/platform/connect_to_device.ts";
import { startForTest } from "../../src/core/start_up/start_for_test.ts";
import { valueOrThrow } from "../../src/core/utils/result.ts";
import { profileRepositoryProvider } from "../../src/features/profile/data/profile_repository.ts";
import { korvaneCoreServiceProvider } from "../../src/korvanecore/korvane_core_service_provider.ts";

const app = await startForTest(await connectToDevice());
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);

let longestTask = 0;
new PerformanceObserver((tasks) => {
  longestTask = Math.max(longestTask, ...tasks.getEntries().map(({ duration }) => duration));
}).observe({ type: "longtask" });

Object.assign(globalThis, {
  /** Adds a subscription as if its link had been pasted. */
  addSubscription: async (url: string) => valueOrThrow(await profiles.upsertRemote(url)),
  /** Milliseconds; tasks up to 50 don't count. */
  longestTask: () => longestTask,
});
