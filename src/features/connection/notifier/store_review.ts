import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { provider } from "../../../core/state/provider.ts";
import { statsNotifierProvider } from "../../stats/notifier/stats_notifier.ts";
import { Connected } from "../model/connection_status.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

const logger = appLogger("StoreReview");

const enoughTime = 300_000;
const enoughTraffic = 5n * 2n ** 20n;

/** Asks for a review in the store, once, when a connection has proved its worth. */
export const storeReviewProvider = provider((ref) => {
  const isConnected = ref.watch(connectionNotifierProvider, ({ value }) => value instanceof Connected);
  if (!isConnected || ref.watch(Preferences.storeReviewedByUser)) return;
  const since = performance.now();
  let isSettled = false;
  ref.listen(statsNotifierProvider, async (_, { value: stats }) => {
    if (isSettled || performance.now() - since < enoughTime || !stats || stats.downlinkTotal < enoughTraffic) return;
    isSettled = true;
    const outcome = await ref.read(platformProvider).device.requestReview().catch(String);
    if (outcome === "requested") await ref.read(Preferences.storeReviewedByUser.notifier).update(true);
    else if (outcome === "busy") isSettled = false;
    else logger.debug(`store review not requested: ${outcome}`);
  });
});
