import { renameSync, rmSync, writeFileSync } from "node:fs";

/**
 * Writes a file so that a crash or a power cut leaves the old content or the new one, never a part of it. It runs in one
 * go, so that two writes to one path can't mix.
 */
export function replaceFile(path: string, content: Uint8Array | string, options: { ownerOnly?: boolean } = {}) {
  const companion = `${path}.tmp`;
  rmSync(companion, { force: true }); // one left by a crash would keep its own access rights
  try {
    // Without the flush, the new name may reach the disk before the content.
    writeFileSync(companion, content, { mode: options.ownerOnly ? 0o600 : 0o666, flag: "wx", flush: true });
    renameSync(companion, path);
  } catch (error) {
    rmSync(companion, { force: true }); // a part of it would take the last room of a full disk
    throw error;
  }
}
