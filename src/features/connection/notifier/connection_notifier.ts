import type { Observable } from "rxjs";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { connectionRepositoryProvider } from "../data/connection_repository.ts";
import type { ConnectionStatus } from "../model/connection_status.ts";

/** The one who connects, disconnects and reconnects the tunnel, and its state for everyone. */
export class ConnectionNotifier extends AsyncNotifier<ConnectionStatus> {
  build(): Observable<ConnectionStatus> {
    return this.ref.watch(connectionRepositoryProvider).watchConnectionStatus();
  }

  /** What a tap on the connect button does. */
  async toggleConnection(): Promise<void> {}

  /** Has a running tunnel take over this profile as it is now; without one it ends. */
  async reconnect(_profile: ProfileEntity | null): Promise<void> {}

  /** Stops the tunnel if it runs or starts, although the user did not ask for it. */
  async abortConnection(): Promise<void> {}
}

export const connectionNotifierProvider = asyncNotifierProvider(() => new ConnectionNotifier());
