/*
 * Keeps the page as shared state that starts at "options" and is switched by two methods; with a
 * dispose delay of 0 it isn't kept for later.
 */
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

/** The pages of the sheet that adds profiles. */
type AddProfilePages = "options" | "manual";

export class AddProfilePageNotifier extends Notifier<AddProfilePages> {
  build(): AddProfilePages {
    return "options";
  }

  goOptions(): void {
    this.state = "options";
  }

  goManual(): void {
    this.state = "manual";
  }
}

export const addProfilePageNotifierProvider = notifierProvider(() => new AddProfilePageNotifier(), {
  disposeDelay: 0,
});
