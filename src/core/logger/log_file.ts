import type { Files } from "../platform/files.ts";
import { isAtLeast } from "./log_level.ts";
import { formatRecord, type LogRecord } from "./log_record.ts";
import { logRing } from "./log_ring.ts";

const sizeLimit = 2 ** 20;
/** As much as problem reports send. */
const keptSize = 262_144;

/** From now on errors are kept in the file too, with those that came before it was open. */
export async function openLogFile(files: Files, path: string): Promise<void> {
  const size = (await files.info(path))?.size ?? 0;
  if (size > sizeLimit) await files.write(path, await files.read(path, keptSize));

  const append = (text: string) => {
    // Logging a failed write would only lead to the next one.
    files.append(path, new TextEncoder().encode(text)).catch(() => undefined);
  };
  const banner = `--- started ${new Date().toISOString()} ---\n`;
  append(banner + logRing.view(null, "SEVERE", "").map(formatEntry).join(""));
  logRing.added.subscribe((record) => {
    if (isAtLeast(record.level, "SEVERE")) append(formatEntry(record));
  });
}

function formatEntry(record: LogRecord): string {
  return [formatRecord(record), record.stackTrace, ""].filter((part) => part !== undefined).join("\n");
}
