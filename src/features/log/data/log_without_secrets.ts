import { type Redaction, redact } from "../../../core/logger/redact.ts";

/** The content of a log file as others may see it. */
export function logWithoutSecrets({ log, level }: { log: Uint8Array; level: Redaction }): Uint8Array {
  return new TextEncoder().encode(redact(new TextDecoder().decode(log), level));
}
