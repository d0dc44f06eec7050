import { provider } from "../../../core/state/provider.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** Whether the core runs, even if no proxy answers yet. */
export const serviceRunningProvider = provider((ref) =>
  ref.watch(connectionNotifierProvider, ({ value }) => value?.isRunning ?? false),
);
