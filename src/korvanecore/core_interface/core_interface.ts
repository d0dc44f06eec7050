import type { MessageInitShape } from "@bufbuild/protobuf";
import type { Client } from "@connectrpc/connect";
import type { Core } from "../generated/kcore/core_pb.ts";
import type { ExportDiagnosticsRequestSchema } from "../generated/kcore/diagnostics_pb.ts";

export type CoreClient = Client<typeof Core>;

/** How the cores are reached on one kind of device. */
export interface CoreInterface {
  /** The front core, which works for the app while it is open; reading it before the first set-up throws. */
  readonly fgClient: CoreClient;
  /** The background core, which carries the tunnel; reading it before the first set-up throws. */
  readonly bgClient: CoreClient;
  /** True when a single core serves as both the front and the background core. */
  readonly isSingleChannel: boolean;
  /** Exports the background core's diagnostics, or returns undefined when a single core serves as both. */
  backgroundDiagnostics(
    request: MessageInitShape<typeof ExportDiagnosticsRequestSchema>,
  ): Promise<Uint8Array | undefined>;
  /** Applies the kill switch on systems where the app itself has to block traffic outside the tunnel. */
  killSwitchChanged(killSwitch: boolean, allowLan: boolean): Promise<void>;
  /** Shuts the core down on systems where it ends with the app. */
  quit(): Promise<void>;
}
