import { provider } from "../../../core/state/provider.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";

/** Gives a signal that is aborted when the running tunnel stops, so that work for one run never reaches the next. */
export const currentRunProvider = provider((ref): (() => AbortSignal) => {
  let run = new AbortController();
  ref.listen(serviceRunningProvider, () => {
    run.abort();
    run = new AbortController();
  });
  return () => (ref.read(serviceRunningProvider) ? run.signal : AbortSignal.abort());
});
