import { asyncProvider, provider } from "../../../core/state/provider.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import {
  CoreHotReloading,
  CoreNoAvailableProxies,
  CoreStarted,
  type CoreStatus,
  CoreWaiting,
} from "../../../singbox/model/core_status.ts";

const coreStatusProvider = asyncProvider((ref) => ref.watch(korvaneCoreServiceProvider).watchStatus());

const isRunning = (status: CoreStatus | undefined) =>
  status instanceof CoreStarted ||
  status instanceof CoreWaiting ||
  status instanceof CoreNoAvailableProxies ||
  status instanceof CoreHotReloading;

/** Whether the core runs, even if no proxy answers yet. */
export const serviceRunningProvider = provider((ref) => ref.watch(coreStatusProvider, ({ value }) => isRunning(value)));
