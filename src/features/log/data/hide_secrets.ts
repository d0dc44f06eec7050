import { maskLink } from "../../../core/logger/mask_link.ts";

/** Such as "uuid=…", "Authorization: Bearer …" and the same in JSON, also in JSON within a text. */
const named =
  /((?:password|passwd|secret|token|uuid|authorization|private[_-]?key)\\*["']?\s*[:=]\s*)(?:\\+"[^"]*"|"(?:[^"\\]|\\.)*"|(?:(?:basic|bearer) )?[^\s,;&}\]]+)/gi;

/** A log that may leave the device: the core writes down more than the app does. */
export function hideSecrets(log: string): string {
  return log.split("\n").map(maskLink).join("\n").replace(named, "$1***");
}
