import type { ServiceImpl } from "@connectrpc/connect";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import type { CoreContext } from "./core_context.ts";

/** The front core's reports on the network that the device is in. */
export function networkReportCalls(context: CoreContext): Partial<ServiceImpl<typeof Core>> {
  void context;
  return {};
}
