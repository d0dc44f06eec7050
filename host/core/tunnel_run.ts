import type { ServiceImpl } from "@connectrpc/connect";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import type { CoreContext, RunEnded } from "./core_context.ts";

/** The background core's tunnel, from the start of the VPN service to its end. */
export class TunnelRun {
  readonly calls: Partial<ServiceImpl<typeof Core>> = {};

  constructor(context: CoreContext, ended: RunEnded) {
    void context;
    void ended;
  }

  /** Takes the run through its last states and ends its streams and ports. */
  async stop(): Promise<void> {}
}
