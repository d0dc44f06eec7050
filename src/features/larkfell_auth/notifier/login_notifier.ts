import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { rulesNotifierProvider } from "../../route_rules/data/rules_notifier.ts";
import { importConnectableSubscriptions } from "../data/import_subscriptions.ts";
import { larkfellApiProvider } from "../data/larkfell_api.ts";
import { LarkfellAuthException } from "../model/larkfell_auth_exception.ts";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { larkfellTexts } from "../model/larkfell_texts.ts";

const logger = appLogger("LoginNotifier");

/** Signs in to the provider's portal. The state is loading meanwhile, then data or what went wrong. */
export class LoginNotifier extends AsyncNotifier<boolean> {
  build(): boolean {
    return false;
  }

  async submit(email: string, password: string): Promise<void> {
    if (this.state.kind === "loading") return;
    if (!email.trim() || !password) {
      this.state = asyncError(new LarkfellAuthException(larkfellTexts.login.inputMissing));
      return;
    }
    this.state = asyncLoading;
    try {
      await this.#signIn(email, password);
      this.state = asyncData(true);
    } catch (error) {
      logger.warning("could not sign in", error);
      this.state = asyncError(error);
    }
  }

  /** The user is in only once the plan to connect with is there. */
  async #signIn(typedEmail: string, password: string) {
    const api = this.ref.read(larkfellApiProvider);
    const { token, email } = await api.login(typedEmail, password);
    const subscriptions = await api.fetchSortedSubscriptions(token);
    if (subscriptions.some(LarkfellSubscription.connectable)) await this.#ensureRules();
    await this.#store(Preferences.portalToken, token);
    await this.#store(Preferences.portalEmail, email);
    await importConnectableSubscriptions(this.ref, subscriptions, { activateFirst: true });
    await this.#store(Preferences.loggedIn, true); // upon which the router leaves the page
  }

  /** No plan can be imported while the rule file is damaged, and the menu that resets it lies behind the login. */
  async #ensureRules() {
    const { ref } = this;
    if (await ref.read(rulesNotifierProvider.future).catch(() => null)) return;
    const { common, errors, pages } = readTranslations(ref);
    const isAgreed = await ref.read(dialogNotifierProvider).showConfirmation({
      title: errors.rulesUnreadable,
      message: pages.settings.routing.routeRule.options.reset,
      positiveBtnTxt: common.reset,
    });
    if (isAgreed && (await ref.read(rulesNotifierProvider.notifier).resetRules())) return;
    throw new LarkfellAuthException(errors.rulesUnreadable);
  }

  async #store<T>(preference: Preference<T>, value: T) {
    const isStored = await this.ref.read(preference.notifier).update(value, { isQuiet: true });
    if (!isStored) throw new Error("the device doesn't store the login");
  }
}

/** Forgotten with the page. */
export const loginNotifierProvider = asyncNotifierProvider(() => new LoginNotifier(), { disposeDelay: 0 });
