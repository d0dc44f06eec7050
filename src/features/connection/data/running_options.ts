import { provider } from "../../../core/state/provider.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { runNotesProvider } from "./run_notes.ts";

/**
 * The options that the tunnel runs with, or ran with last; none before its first start. The stored options are only the
 * user's wish: a profile adds to them, and the core may refuse them.
 */
export const runningOptionsProvider = provider((ref) => ref.watch(runNotesProvider).run?.options ?? null);

/** The hop that the tunnel is chained through, whether the user or the profile has asked for it. */
export const runningChainStatusProvider = provider(
  (ref): ChainStatus => ref.watch(runningOptionsProvider)?.chainStatus ?? "off",
);

/** The engine of that hop; it means nothing while there is no hop. */
export const runningChainModeProvider = provider(
  (ref): ChainMode => ref.watch(runningOptionsProvider)?.chainModeInUse ?? "warp",
);
