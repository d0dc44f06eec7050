import { cutText } from "../../../core/utils/text/cut_text.ts";

/** A name that every file system takes. */
export function sharedFileName(name: string, ending: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what has to go
  const safe = name.replace(/[\\/:*?"<>|\x00-\x1f]/g, "_");
  return `${cutText(safe.trim(), 80).trim() || "profile"}.${ending}`;
}
