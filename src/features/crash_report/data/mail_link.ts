import { hideSecrets } from "../../../core/logger/hide_secrets.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";

/** Opens a new message to the support; empty parts are left out of its text. */
export function mailLink(subject: string, parts: readonly string[]): string {
  const body = parts.filter(Boolean).map(hideSecrets).join("\n\n---\n\n");
  return `mailto:${webAddresses.supportMail}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
