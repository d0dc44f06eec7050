import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { inJapan } from "../model/in_japan.ts";
import { LarkfellAuthException } from "../model/larkfell_auth_exception.ts";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { larkfellTexts } from "../model/larkfell_texts.ts";

/** How the subscriptions' profiles are called, by id: plans of one name are told apart by their last day. */
export function lineNames(subscriptions: readonly LarkfellSubscription[]): ReadonlyMap<string, string> {
  const nameOf = ({ planName, endDate }: LarkfellSubscription) => {
    const isUnique = subscriptions.filter((other) => other.planName === planName).length === 1;
    return isUnique || !endDate
      ? planName
      : larkfellTexts.subscriptions.nameWithEnd(planName, inJapan(endDate).day.replaceAll("-", "/"));
  };
  return new Map(subscriptions.map((subscription) => [subscription.id, nameOf(subscription)]));
}

/**
 * Makes a profile of each subscription that can connect and has a link, or updates the one that it has; gives how many
 * succeeded. With `activateFirst` the first one becomes the active profile, and nothing goes on without it.
 */
export async function importConnectableSubscriptions(
  ref: Ref,
  subscriptions: readonly LarkfellSubscription[],
  { activateFirst = false } = {},
): Promise<number> {
  const profiles = await ref.read(profileRepositoryProvider.future);
  const names = lineNames(subscriptions);
  let imported = 0;
  for (const { id, v2ray } of subscriptions.filter(LarkfellSubscription.connectable)) {
    if (!v2ray) continue;
    const activate = activateFirst && imported === 0;
    const options = { userOverride: { name: names.get(id) }, activate, yieldsToActive: !activate };
    const result = await profiles.upsertRemote(v2ray, options);
    if (result.ok) imported++;
    else if (activate) {
      const reason = ErrorPresenter.presentShortError(readTranslations(ref), result.failure);
      throw new LarkfellAuthException(larkfellTexts.subscriptions.importFailed(reason));
    }
  }
  return imported;
}
