import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

/** Whether the sheet that adds profiles shows the free ones. */
export class FreeSwitchNotifier extends Notifier<boolean> {
  build(): boolean {
    return false;
  }

  onChange(isOn: boolean): void {
    this.state = isOn;
  }
}

export const freeSwitchNotifierProvider = notifierProvider(() => new FreeSwitchNotifier(), { disposeDelay: 0 });
