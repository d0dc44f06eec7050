import type { JsonValue } from "@bufbuild/protobuf";

/** Undefined for what isn't JSON. The error would quote the text, secrets included. */
export function tryParseJson(text: string): JsonValue | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
