import { platformProvider } from "../../platform/platform_provider.ts";
import { Notifier } from "../../state/notifier.ts";
import { notifierProvider } from "../../state/provider.ts";
import type { Reader } from "../../state/ref.ts";

class Foldable extends Notifier<boolean> {
  build() {
    return false;
  }

  async ask() {
    const { channels } = this.ref.read(platformProvider);
    this.state = (await channels.invoke("com.korvane.app/platform", "is_foldable")) === true;
  }
}

const foldable = notifierProvider(() => new Foldable());

export const PlatformUtils = {
  /** Whether the screen can be folded; false until the device has said so. */
  foldable,

  /** Asks the device; without an answer all stays as it was. */
  async readFormFactor(ref: Reader): Promise<void> {
    await ref
      .read(foldable.notifier)
      .ask()
      .catch(() => {});
  },
};
