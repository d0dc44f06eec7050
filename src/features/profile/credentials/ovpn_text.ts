import type { Credentials } from "./link_credentials.ts";

const remote = /^[^\S\n]*remote[^\S\n]+(\S+)/m;

/** Whether an OpenVPN text asks for a user name and password that it doesn't hold. */
export function ovpnNeedsCredentials(text: string): boolean {
  return remote.test(text) && !/<auth-user-pass>/i.test(text) && /^[^\S\n]*auth-user-pass\b/m.test(text);
}

/** What to call the server of an OpenVPN text. */
export function ovpnServer(text: string): string {
  return remote.exec(text)?.[1] ?? "OpenVPN";
}

export function ovpnWithCredentials(text: string, { username, password }: Credentials): string {
  const rest = text.replace(/<auth-user-pass>.*?<\/auth-user-pass>\s*/gis, "").replace(/\n?$/, "\n");
  return `${rest}<auth-user-pass>\n${username}\n${password}\n</auth-user-pass>\n`;
}
