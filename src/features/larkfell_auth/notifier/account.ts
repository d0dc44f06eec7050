import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { importConnectableSubscriptions } from "../data/import_subscriptions.ts";
import { larkfellApiProvider } from "../data/larkfell_api.ts";
import { LarkfellAuthException } from "../model/larkfell_auth_exception.ts";
import { larkfellTexts } from "../model/larkfell_texts.ts";

const logger = appLogger("LarkfellAccount");

/** What the user has subscribed to. By the time it is there, its profiles are up to date, as far as possible. */
export const subscriptionsProvider = asyncProvider(
  async (ref) => {
    const token = ref.read(Preferences.portalToken);
    if (!token) throw new LarkfellAuthException(larkfellTexts.account.notSignedIn);
    const subscriptions = await ref.read(larkfellApiProvider).fetchSortedSubscriptions(token);
    if (ref.isCurrent) {
      await importConnectableSubscriptions(ref, subscriptions).catch((error: unknown) =>
        logger.warning("could not update the profiles", error),
      );
      void ref.read(reconnectProvider)(); // a plan may want a hop by now, whose terms are asked for
    }
    return subscriptions;
  },
  { disposeDelay: 0 },
);

/** Upon which the router leads back to the login. The profiles stay. */
export async function logOut(ref: Reader): Promise<void> {
  // The token goes first: the login page must not show while the device still has it.
  if (await ref.read(Preferences.portalToken.notifier).update("")) {
    await ref.read(Preferences.loggedIn.notifier).update(false);
  }
}
