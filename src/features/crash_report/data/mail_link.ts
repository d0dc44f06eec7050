import { redact } from "../../../core/logger/redact.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";

/** Opens a new message to the support; empty parts are left out of its text. */
export function mailLink(subject: string, parts: readonly string[]): string {
  const body = redact(parts.filter(Boolean).join("\n\n---\n\n"), "secretsAndAddresses");
  return `mailto:${webAddresses.supportMail}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
