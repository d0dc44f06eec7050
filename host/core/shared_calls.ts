/*
 * Answers the calls that change the settings and export diagnostics. Both work on the context's
 * shared settings: one replaces `settings.current`, the other packs what stands there when it is
 * called. Refused settings come back as an answer with a message type, while a file that cannot be
 * written makes the export call fail.
 */
import { writeFile } from "node:fs/promises";
import { join } from "node:path";
import type { ServiceImpl } from "@connectrpc/connect";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import { MessageType } from "../../src/korvanecore/generated/kcore/lifecycle_pb.ts";
import { appPath } from "./app_path.ts";
import { parseObject } from "./content/configuration.ts";
import type { CoreContext } from "./core_context.ts";
import { encryptFor, packDiagnostics } from "./diagnostics.ts";

interface SharedCallsOptions {
  readonly core: "front" | "background";
  readonly context: CoreContext;
  readonly logFile: string;
  /** Whose eyes diagnostics are for, PEM. */
  readonly diagnosticsKey: string;
}

/** The calls that each core answers for itself. */
export function sharedCalls({
  core,
  context: { directories, scenarios, settings, log },
  logFile,
  diagnosticsKey,
}: SharedCallsOptions): Partial<ServiceImpl<typeof Core>> {
  return {
    changeKorvaneSettings({ settingsJson }) {
      if (
        scenarios.has("settings-refused") ||
        (core === "background" && scenarios.has("background-settings-refused"))
      ) {
        return { messageType: MessageType.INVALID_SETTINGS, message: "the settings were refused" };
      }
      const options = parseObject(settingsJson);
      if (!options) {
        return { messageType: MessageType.INVALID_SETTINGS, message: "the settings are not a JSON object" };
      }
      // Replaces the whole object without merging, so a key missing from the new JSON is gone.
      // Code that held on to the old object would not see the change.
      settings.current = options;
      log({ type: "core", level: "debug", message: "settings changed" });
      return {};
    },

    async exportDiagnostics({ destinationPath, extraFiles, genericFiles, inline, unencrypted }) {
      const path = destinationPath && appPath(directories, destinationPath);
      const pack = await packDiagnostics({ extraFiles, genericFiles, logFile, settings: settings.current });
      const encrypted = !unencrypted;
      const content = encrypted ? encryptFor(diagnosticsKey, pack) : pack;
      // Returns before a name is chosen: nothing is written, even if a destination was given.
      if (inline) return { content, encrypted };
      // Drops the fraction and the colons, which Windows forbids in file names: `03:04:05.678Z`
      // becomes `03-04-05`. Two exports of one kind within a second share a name, and the later
      // overwrites the earlier.
      const time = new Date().toISOString().slice(0, 19).replaceAll(":", "-");
      const file = path || join(directories.tempDir, `diagnostics-${time}.${encrypted ? "bin" : "zip"}`);
      await writeFile(file, content);
      return { path: file, encrypted };
    },
  };
}
