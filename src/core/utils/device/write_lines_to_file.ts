import type { Files } from "../../platform/files.ts";

export function writeLinesToFile(files: Files, path: string, lines: readonly string[]): Promise<void> {
  return files.write(path, new TextEncoder().encode(lines.join("\n")));
}
