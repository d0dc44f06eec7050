import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { type SharedPreferences, sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { generateProxySecret } from "../../../core/utils/proxy_secret.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";
import { lanSharingPort, mixedPort } from "./local_ports.ts";

/** The app's own way through the tunnel: a local port that asks the user "korvane" for the secret. */
interface AppProxy {
  readonly port: number;
  readonly secret: string;
}

const port = new PreferencesEntry("app-proxy-port", 0, {
  validator: (port) => port > 0 && port <= 65_535,
  isQuiet: true,
});
const secret = new PreferencesEntry("app-proxy-secret", "", { area: "protected", isQuiet: true });

/** The secret is stored before its port, so a port alone means that the protected preferences got lost. */
export const isAppProxySecretLost = (preferences: SharedPreferences) =>
  port.read(preferences) !== 0 && secret.read(preferences) === "";

/** Systems give ports from 32,768 on to outgoing connections; one of these might be taken when the core starts. */
const randomPort = () => 20_000 + secureRandomBelow(12_768);

class AppProxyNotifier extends Notifier<AppProxy | null> {
  build() {
    const preferences = this.ref.watch(sharedPreferencesProvider, requireValue);
    const stored = { port: port.read(preferences), secret: secret.read(preferences) };
    const isTaken = [mixedPort, lanSharingPort].some((option) => this.ref.watch(option) === stored.port);
    return stored.port !== 0 && stored.secret !== "" && !isTaken ? stored : this.#make(preferences);
  }

  /** Why a start has failed. If another program holds the port, the next start gets another: the user can't change it. */
  reportFailedStart(reason: string): void {
    if (!reason.includes(`:${this.state?.port}`)) return;
    this.state = this.#make(requireValue(this.ref.read(sharedPreferencesProvider)));
  }

  #make(preferences: SharedPreferences): AppProxy {
    const made = { port: randomPort(), secret: generateProxySecret(24).replaceAll("-", "") };
    this.#store(preferences, made);
    return made;
  }

  async #store(preferences: SharedPreferences, made: AppProxy) {
    const isStored = (await secret.write(preferences, made.secret)) && (await port.write(preferences, made.port));
    if (!isStored) this.state = null;
  }
}

/** Made on first use; none when it can't be stored. */
export const appProxyProvider = notifierProvider(() => new AppProxyNotifier());
