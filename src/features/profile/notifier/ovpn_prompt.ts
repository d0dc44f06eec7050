/*
 * Watches the outbounds of the running tunnel for OpenVPN failures that the user can settle, asks
 * in a dialog, writes the answer into the active profile and reconnects. Each change of the
 * outbounds or of the running profile triggers a check, which picks the first need not asked about
 * yet. One dialog is open at a time, and the end of one starts the next check. Two sets of keys
 * remember what was asked and what was saved, until the tunnel stops.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { runningProfileIdProvider } from "../../connection/notifier/running_profile_id.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import {
  hasOvpnEndpoint,
  ovpnJsonTrusting,
  ovpnJsonWithCredentials,
  ovpnUsername,
} from "../credentials/ovpn_endpoints.ts";
import { activeProfileProvider } from "../data/active_profile.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { type OvpnNeed, ovpnNeedOf } from "../model/ovpn_need.ts";

type Edit = (config: string) => string;

const logger = appLogger("OvpnPrompt");

/**
 * The error is part of the key, so another failure of the same server is a new question.
 */
const keyOf = ({ outbound }: OvpnNeed) => `${outbound.tag}\n${outbound.error}`;

/** Asks for what the OpenVPN servers of a running tunnel want, once for each failure, and keeps it in the profile. */
export class OvpnPrompt extends Notifier<void> {
  readonly #asked = new Set<string>();
  readonly #saved = new Set<string>();
  #isAsking = false;

  build(): void {
    // With the tunnel stopped both sets are emptied, so a question that was dismissed may come up
    // again in the next connection.
    this.ref.listen(serviceRunningProvider, (_, isRunning) => {
      if (isRunning) return;
      this.#asked.clear();
      this.#saved.clear();
    });
    this.ref.listen(mainOutboundsNotifierProvider, () => this.#check());
    // A need may have been held back because the tunnel still ran another profile; this looks
    // again once it has caught up.
    this.ref.listen(runningProfileIdProvider, () => this.#check());
  }

  #check() {
    // Called even while a dialog is open, because it also forgets the saved answers that have
    // worked.
    const need = this.#nextNeed();
    if (!need || this.#isAsking) return;
    // Marked before the dialog opens, so a dismissed question or a failed attempt isn't repeated
    // with every change of the outbounds.
    this.#asked.add(keyOf(need));
    this.#isAsking = true;
    const asking = this.#ask(need).catch((error) => logger.error("could not ask for an OpenVPN server", error));
    // Picks up needs that arrived during the dialog. The key just asked is skipped, so this
    // doesn't go round in circles.
    void asking.then(() => {
      this.#isAsking = false;
      this.#check();
    });
  }

  #nextNeed(): OvpnNeed | undefined {
    const groups = this.ref.read(mainOutboundsNotifierProvider).value;
    if (!groups || !this.ref.read(serviceRunningProvider)) return undefined;
    // The answer is for the active profile, which the tunnel may not run yet.
    if (this.ref.read(activeProfileProvider).value?.id !== this.ref.read(runningProfileIdProvider)) return undefined;
    const outbounds = [...groups.items.flatMap(({ items }) => items.filter(({ error }) => error)), groups.chainHop];
    const needs = outbounds.map((outbound) => outbound && ovpnNeedOf(outbound)).filter((need) => !!need);
    // Built from all current needs, including those already asked about, since a key that is
    // missing here means its failure has gone.
    const keys = new Set(needs.map(keyOf));
    // While the failure is still reported after saving, its key stays and no second dialog
    // appears. Questions that were dismissed aren't in this set and stay silent until the tunnel
    // stops.
    for (const key of this.#saved) {
      if (keys.has(key)) continue;
      // The answer helped; should the same happen again, it's a new question.
      this.#saved.delete(key);
      this.#asked.delete(key);
    }
    return needs.find((need) => !this.#asked.has(keyOf(need)));
  }

  async #ask(need: OvpnNeed): Promise<void> {
    const { ref } = this;
    const profiles = await ref.read(profileRepositoryProvider.future);
    const profile = await ref.read(activeProfileProvider.future);
    if (!profile) return;
    const config = await profiles.getRawConfig(profile.id);
    // No dialog if the answer would have no place to go in the profile.
    if (!config.ok || !hasOvpnEndpoint(config.value)) return;
    const edit = await this.#askForEdit(need, config.value);
    if (!edit) return;

    // Meanwhile the user may have turned to another profile.
    const active = await ref.read(activeProfileProvider.future);
    // An answer given for one profile must not end up in another, so it is dropped.
    if (active?.id !== profile.id) return;
    const saved = await profiles.offlineUpdate(active, edit);
    const texts = readTranslations(ref).pages.profiles.credentials;
    const toasts = ref.read(inAppNotificationControllerProvider);
    if (!saved.ok) {
      logger.warning("could not save the OpenVPN change in the profile", saved.failure);
      return toasts.showErrorToast(texts.saveFailed);
    }
    toasts.showSuccessToast(texts.saved);
    // Noted before the reconnect, so that a check during it can already see that the failure has
    // gone.
    this.#saved.add(keyOf(need));
    await ref.read(reconnectProvider)();
  }

  /** What the answer changes in the profile's configuration. */
  async #askForEdit(need: OvpnNeed, config: string): Promise<Edit | undefined> {
    const { tag, tagDisplay } = need.outbound;
    const name = tagDisplay || tag;
    const dialogs = this.ref.read(dialogNotifierProvider);
    if (need.kind === "trust") {
      logger.info(`OpenVPN [${tag}] does not trust the server certificate, asking the user`);
      const { fingerprint, changed } = need;
      const question = { name, fingerprint, changed };
      const isTrusted = await dialogs._show(() => import("../widget/failures/trust_certificate_dialog.tsx"), question);
      // Declining gives no edit, so nothing is saved and the tunnel isn't reconnected.
      return isTrusted ? (text) => ovpnJsonTrusting(text, tag, fingerprint) : undefined;
    }
    logger.info(`OpenVPN [${tag}] refused the credentials, asking the user`);
    const texts = readTranslations(this.ref).pages.profiles.credentials;
    // A name found in the profile means that saved credentials were refused, so it is filled in
    // and the error shown. Without one the dialog asks without an error.
    const initialUsername = ovpnUsername(config, tag) ?? undefined;
    const credentials = await dialogs._show(() => import("../widget/passwords/credentials_dialog.tsx"), {
      title: texts.openvpnTitle,
      message: texts.openvpnMsg({ name }),
      initialUsername,
      error: initialUsername && texts.wrong,
    });
    return credentials && ((text) => ovpnJsonWithCredentials(text, tag, credentials));
  }
}

/** Lives as long as someone who is there for the whole connection listens. */
export const ovpnPromptProvider = notifierProvider(() => new OvpnPrompt());
