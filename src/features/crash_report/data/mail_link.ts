import { redact } from "../../../core/logger/redact.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";

/** Opens a new message to the support, with what the user has typed and the text of a crash; either may be empty. */
export function mailLink(subject: string, description: string, crash: string): string {
  const body = [redact(description.trim(), "typed"), crash].filter(Boolean).join("\n\n---\n\n");
  return `mailto:${webAddresses.supportMail}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
