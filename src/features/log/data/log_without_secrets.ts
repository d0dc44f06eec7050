import { hideSecrets } from "../../../core/logger/hide_secrets.ts";

/** The content of a log file as others may see it. */
export function logWithoutSecrets(log: Uint8Array): Uint8Array {
  return new TextEncoder().encode(hideSecrets(new TextDecoder().decode(log)));
}
