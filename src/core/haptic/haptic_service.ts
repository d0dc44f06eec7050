import type { Device } from "../platform/device.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { Preferences } from "../preferences/preferences.ts";
import { provider } from "../state/provider.ts";

/** Lets the device answer a touch, unless the user doesn't want that. */
export class HapticService {
  readonly #device: Device;
  readonly #isOn: boolean;

  constructor(device: Device, isOn: boolean) {
    this.#device = device;
    this.#isOn = isOn;
  }

  lightImpact = () => this.#play("light");
  mediumImpact = () => this.#play("medium");
  heavyImpact = () => this.#play("heavy");

  async #play(strength: "light" | "medium" | "heavy"): Promise<void> {
    // A touch without an answer is no reason to complain.
    if (this.#isOn) await this.#device.haptic(strength).catch(() => undefined);
  }
}

export const hapticServiceProvider = provider(
  (ref) => new HapticService(ref.watch(platformProvider).device, ref.watch(Preferences.hapticFeedback)),
);
