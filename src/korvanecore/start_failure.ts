import {
  type ConnectionFailure,
  MissingPrivilege,
  TunAddressInUse,
  UnexpectedConnectionFailure,
} from "../singbox/model/connection_failure.ts";
import { CoreStopped } from "../singbox/model/core_status.ts";

const tunError = "start inbound/tun[tun-in]: configure tun interface: ";

/** Converts the stop that ended a start to a failure. Some reasons can only be told from the core's message. */
export function startFailure(stop: CoreStopped): ConnectionFailure {
  const message = stop.message ?? "";
  if (message.includes(`${tunError}Access is denied.`)) return new MissingPrivilege();
  if (message.includes(`${tunError}set ipv4 address: The object already exists.`)) return new TunAddressInUse();
  const reason = message.includes("denied") ? new CoreStopped("requestVPNPermission", message) : stop;
  return reason.getCoreAlert() ?? new UnexpectedConnectionFailure(`failed to start core: ${message}`);
}
