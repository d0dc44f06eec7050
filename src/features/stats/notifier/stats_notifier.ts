import { create } from "@bufbuild/protobuf";
import { defer, of } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import { coreRestartSignalProvider } from "../../../korvanecore/core_restart_signal.ts";
import { SystemInfoSchema } from "../../../korvanecore/generated/kcore/lifecycle_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reopenWithBackoff } from "../../../korvanecore/reopen_with_backoff.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";

const logger = appLogger("StatsNotifier");

/** The running core's traffic figures; all zero while it does not run. */
export const statsNotifierProvider = asyncProvider(
  (ref) => {
    ref.watch(coreRestartSignalProvider);
    if (!ref.watch(serviceRunningProvider)) return of(create(SystemInfoSchema));
    const core = ref.watch(korvaneCoreServiceProvider);
    return reopenWithBackoff(
      defer(() => core.watchStats()),
      { log: { logger, name: "stats" } },
    );
  },
  { disposeDelay: 10_000 },
);
