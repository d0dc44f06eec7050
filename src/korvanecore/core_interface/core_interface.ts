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
  /** Whether one core is both. */
  readonly isSingleChannel: boolean;
  /** What the background core knows about itself; none when one core is both. */
  backgroundDiagnostics(
    request: MessageInitShape<typeof ExportDiagnosticsRequestSchema>,
  ): Promise<Uint8Array | undefined>;
  /** For systems on which the app itself blocks what goes around the tunnel. */
  killSwitchChanged(killSwitch: boolean, allowLan: boolean): Promise<void>;
  /** For systems on which the core ends with the app. */
  quit(): Promise<void>;
}
