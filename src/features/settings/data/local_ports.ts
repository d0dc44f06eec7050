import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { ConfigOption } from "./config_option.ts";

const validator = (port: number) => port >= 1024 && port <= 65535;

/** The tunnel can't start with two proxies on one port. So a port is taken even while its proxy is off. */
class MixedPortNotifier extends PreferencesNotifier<number> {
  override accepts(port: number): boolean {
    return super.accepts(port) && port !== this.ref.read(lanSharingPort);
  }
}

/** Gives way where both are stored as the same number, as after an import or a reset of the other one. */
class SharingPortNotifier extends PreferencesNotifier<number> {
  override build(): number {
    const port = super.build();
    const taken = this.ref.watch(mixedPort);
    if (port !== taken) return port;
    const { defaultValue } = this.entry;
    return taken === defaultValue ? defaultValue + 1 : defaultValue;
  }

  override accepts(port: number): boolean {
    return super.accepts(port) && port !== this.ref.read(mixedPort);
  }
}

export const mixedPort = new ConfigOption("mixed-port", 12334, { validator, notifier: MixedPortNotifier });
export const lanSharingPort = new ConfigOption("lan-sharing-port", 12338, { validator, notifier: SharingPortNotifier });
