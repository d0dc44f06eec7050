import type { Subscription } from "rxjs";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";

interface AppUpdaterIdle {
  readonly kind: "idle";
}

type AppUpdaterState = AppUpdaterIdle;

/** The state of an update from within the app. No release downloads or installs one, so it stays idle. */
export class AppUpdater extends Notifier<AppUpdaterState> {
  /** The wait for the user's permission to install apps. */
  #permissionWait: Subscription | undefined;

  build(): AppUpdaterState {
    this.ref.onDispose(() => this.#stopWaitingForPermission());
    return { kind: "idle" };
  }

  #stopWaitingForPermission() {
    this.#permissionWait?.unsubscribe();
    this.#permissionWait = undefined;
  }
}

export const appUpdaterProvider = notifierProvider(() => new AppUpdater());
