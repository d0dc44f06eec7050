/*
 * Serves the parse call in two ways. With a temporary path it reads that content, unlocks it if a
 * password came along, and stores the parsed result at the configuration path; without one it
 * reads the stored configuration and returns it in full as indented JSON. Both ways report
 * unusable input by throwing UnusableContent, which the call turns into an answer with a code and
 * a message.
 */
import { readFile } from "node:fs/promises";
import type { ServiceImpl } from "@connectrpc/connect";
import { ResponseCode } from "../../src/korvanecore/generated/kcommon/common_pb.ts";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import { replaceFile } from "../device/replace_file.ts";
import { appPath } from "./app_path.ts";
import { fullConfiguration, parseObject } from "./content/configuration.ts";
import { parseContent, UnusableContent, unlockContent } from "./content/parse_content.ts";
import type { CoreContext } from "./core_context.ts";
import { lockedLine, type TextLock } from "./locked_text.ts";

/** Parse: takes in what a profile was given, and says what the engine makes of it. */
export function profileCalls({ directories, log }: CoreContext, lock: TextLock): Partial<ServiceImpl<typeof Core>> {
  // The stored file is replaced only after reading, unlocking and parsing have succeeded, so
  // refused content leaves the old configuration in place.
  const accept = async (from: string, to: string, password: string) => {
    const given = await readContent(from);
    replaceFile(to, parseContent(password ? unlockContent(given, password, lock) : given));
    return "";
  };

  const explain = async (path: string) => {
    const text = await readContent(path);
    // Checked before parsing, so that a locked text is reported as protected and not as damaged.
    if (lockedLine(text)) throw new UnusableContent("the configuration is protected");
    const stored = parseObject(text);
    if (!stored) throw new UnusableContent("the configuration is damaged");
    return JSON.stringify(fullConfiguration(stored), null, 2);
  };

  return {
    async parse({ tempPath, configPath, password }) {
      const path = appPath(directories, configPath);
      const given = tempPath && appPath(directories, tempPath);
      try {
        return { code: ResponseCode.OK, content: await (given ? accept(given, path, password) : explain(path)) };
      } catch (error) {
        if (!(error instanceof UnusableContent)) throw error;
        log({ type: "config", level: "warn", message: `configuration refused: ${error.message}` });
        return { code: error.code, message: error.message };
      }
    },
  };
}

async function readContent(path: string) {
  try {
    return await readFile(path, "utf8");
  } catch {
    // The cause is dropped on purpose of the answer: a missing file counts as refused content and
    // doesn't fail the call.
    throw new UnusableContent("the file could not be read");
  }
}
