import {
  type CoreAlert,
  CoreHotReloading,
  CoreNoAvailableProxies,
  CoreStarted,
  CoreStarting,
  type CoreStatus,
  CoreStopped,
  CoreStopping,
  CoreWaiting,
} from "../singbox/model/core_status.ts";
import { type CoreReport, MessageType, MessageTypeSchema, RunState } from "./generated/kcore/lifecycle_pb.ts";
import { enumName } from "./rpc_texts.ts";

/** Converts the core's report to the app's status, or to undefined for a state that only a newer core knows. */
export function statusOf(report: CoreReport): CoreStatus | undefined {
  switch (report.state) {
    case RunState.STOPPED:
      return stopOf(report);
    case RunState.STARTING:
      return new CoreStarting();
    case RunState.WAITING:
      return new CoreWaiting();
    case RunState.NO_AVAILABLE_PROXIES:
      return new CoreNoAvailableProxies();
    case RunState.STARTED:
      return new CoreStarted();
    case RunState.STOPPING:
      return new CoreStopping();
    case RunState.HOT_RELOADING:
      return new CoreHotReloading();
    default:
      return undefined;
  }
}

/** Returns why the core refused a request, or undefined if it carried it out. */
export const refusalOf = ({ messageType, message }: CoreReport): string | undefined =>
  messageType === MessageType.EMPTY ? undefined : `${enumName(MessageTypeSchema, messageType)} ${message}`;

/** Converts the report of a stop or of a refusal to a stopped status with its reason. */
export const stopOf = ({ messageType, message }: CoreReport): CoreStopped =>
  new CoreStopped(alertOf(messageType), message || undefined);

function alertOf(type: MessageType): CoreAlert | undefined {
  switch (type) {
    case MessageType.EMPTY:
      return undefined;
    case MessageType.EMPTY_CONFIGURATION:
      return "emptyConfiguration";
    case MessageType.CREATE_SERVICE:
      return "createService";
    case MessageType.START_SERVICE:
      return "startService";
    case MessageType.ALREADY_STARTED:
      return "alreadyStarted";
    case MessageType.START_FAILED:
      return "startFailed";
    default:
      return "unknown";
  }
}
