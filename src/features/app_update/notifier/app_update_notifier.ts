import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { type AppUpdateState, AppUpdateStateInitial, type RemoteVersionEntity } from "../model/app_update_state.ts";

/** The app's own update check. No release has a place to ask for newer versions, so it finds none. */
export class AppUpdateNotifier extends Notifier<AppUpdateState> {
  build(): AppUpdateState {
    return new AppUpdateStateInitial();
  }

  /** A newer version to offer; fails before the app knows its own. */
  async checkOnStart(): Promise<RemoteVersionEntity | null> {
    requireValue(this.ref.read(appInfoProvider));
    return null;
  }
}

export const appUpdateNotifierProvider = notifierProvider(() => new AppUpdateNotifier());
