import { infraLogger } from "../../../core/logger/logger.ts";
import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import type { SharedPreferences, WriteOptions } from "../../../core/preferences/shared_preferences.ts";
import { formOf, optional } from "../../../core/preferences/stored_form.ts";
import { generateProxySecret } from "../../../core/utils/proxy_secret.ts";
import { isAppProxySecretLost } from "./app_proxy.ts";
import { ConfigOption } from "./config_option.ts";

const logger = infraLogger("LanSharing");

/**
 * Whether sharing is meant to ask for a password. The password is protected and gets lost in a restore on another
 * phone; this note is plain and doesn't, so a lost password can be told from none. It is always written first.
 */
const locked = new PreferencesEntry<boolean | null>("lan_sharing_locked", null, { form: optional(formOf(false)) });

const noteLocked = async (preferences: SharedPreferences, isLocked: boolean, options?: WriteOptions) =>
  locked.read(preferences) === isLocked || locked.write(preferences, isLocked, options);

/** While the local proxy requires a password there is one, and a new one where it is missing. */
class PasswordNotifier extends PreferencesNotifier<string> {
  override build(): string {
    const password = super.build();
    if (password !== "" || !this.ref.watch(localProxyAuth)) return password;
    const made = generateProxySecret();
    void this.update(made);
    return made;
  }

  override update(password: string, options?: WriteOptions): Promise<boolean> {
    return this.#change(password !== "", () => super.update(password, options), options);
  }

  override reset(options?: WriteOptions): Promise<boolean> {
    return this.#change(false, () => super.reset(options), options);
  }

  async #change(isLocked: boolean, store: () => Promise<boolean>, options?: WriteOptions) {
    if (!(await noteLocked(this.preferences, isLocked, options))) return false;
    if (await store()) return true;
    await noteLocked(this.preferences, this.state !== "", { isQuiet: true });
    return false;
  }
}

/** Sharing whose password got lost would be open to the whole network, so it is off until the user turns it on again. */
class SharingNotifier extends PreferencesNotifier<boolean> {
  override build(): boolean {
    if (!super.build()) return false;
    const { preferences } = this;
    // Older versions left no note. If their secrets are gone, there may have been a password among them.
    const wasLocked = locked.read(preferences) ?? isAppProxySecretLost(preferences);
    if (wasLocked && !this.#hasPassword) {
      logger.warning("sharing is turned off, because its password got lost");
      void this.entry.write(preferences, false, { isQuiet: true });
      return false;
    }
    void noteLocked(preferences, this.#hasPassword, { isQuiet: true });
    return true;
  }

  override async update(isOn: boolean, options?: WriteOptions): Promise<boolean> {
    if (isOn && !(await noteLocked(this.preferences, this.#hasPassword, options))) return false;
    return super.update(isOn, options);
  }

  get #hasPassword(): boolean {
    return this.ref.read(lanSharingPassword) !== "";
  }
}

export const localProxyAuth = new ConfigOption("local-proxy-auth", false);

export const lanSharingPassword = new ConfigOption("lan_sharing_password", "", {
  validator: (text) => text === "" || text.length >= 4,
  sentAs: "lan-sharing-password",
  area: "protected",
  isPersonal: true,
  notifier: PasswordNotifier,
});

export const lanSharing = new ConfigOption("allow-connection-from-lan", false, { notifier: SharingNotifier });
