import { Notifier } from "../core/state/notifier.ts";
import { notifierProvider } from "../core/state/provider.ts";

/** This counter goes up when the core's streams have to be subscribed to again: after each set-up and each new run. */
export class CoreRestartSignal extends Notifier<number> {
  build(): number {
    return 0;
  }

  raise(): void {
    this.state += 1;
  }
}

export const coreRestartSignalProvider = notifierProvider(() => new CoreRestartSignal());
