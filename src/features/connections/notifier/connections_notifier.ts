import { defer, type Observable, of, tap } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import { asyncError } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import type { Result } from "../../../core/utils/result.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import type { ConnectionList } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reopenWithBackoff } from "../../../korvanecore/reopen_with_backoff.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";

const logger = appLogger("ConnectionsNotifier");

/** What goes through the tunnel, anew every second; none while the core does not run. */
export class ConnectionsNotifier extends AsyncNotifier<ConnectionList | null> {
  build(): Observable<ConnectionList | null> {
    const { ref } = this;
    ref.watch(coreRestartSignalProvider);
    if (!ref.watch(serviceRunningProvider)) return of(null);
    const core = ref.read(korvaneCoreServiceProvider);
    const error = (reason: unknown) => {
      this.state = asyncError(reason);
    };
    const lists = defer(() => core.watchConnections()).pipe(tap({ error }));
    return reopenWithBackoff(lists, { log: { logger, name: "connections" } });
  }

  /** Closes one connection, or all of them; a failure tells why not. */
  async close(id?: string): Promise<Result<void, string>> {
    return this.ref.read(korvaneCoreServiceProvider).closeConnection(id);
  }
}

export const connectionsNotifierProvider = asyncNotifierProvider(() => new ConnectionsNotifier(), { disposeDelay: 0 });
