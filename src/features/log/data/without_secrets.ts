import type { Redaction } from "../../../core/logger/redact.ts";
import { runInWorker } from "../../../core/utils/async/worker_task.ts";
import { logWithoutSecrets } from "./log_without_secrets.ts";

/** Above that, in bytes, a phone would stand still for a moment. */
const largeLog = 100_000;

/** A log file as others may see it. */
export async function withoutSecrets(log: Uint8Array, level: Redaction): Promise<Uint8Array> {
  if (log.length < largeLog || typeof Worker === "undefined") return logWithoutSecrets({ log, level });
  return runInWorker(new Worker(new URL("./log_worker.ts", import.meta.url), { type: "module" }), { log, level });
}
