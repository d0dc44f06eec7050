import { provider } from "../../../core/state/provider.ts";
import { runNotesProvider } from "../data/run_notes.ts";
import { HotReloading } from "../model/connection_status.ts";
import { connectionNotifierProvider } from "./connection_notifier.ts";

/** The profile whose proxies the core has. None while it takes over another one, because nobody can tell then. */
export const runningProfileIdProvider = provider((ref) => {
  const { profileId, content } = ref.watch(runNotesProvider).run ?? {};
  const isReloading = ref.watch(connectionNotifierProvider, ({ value }) => value instanceof HotReloading);
  return content && !isReloading ? profileId : undefined;
});
