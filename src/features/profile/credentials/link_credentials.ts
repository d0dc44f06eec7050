import { decodePercent } from "../../../core/utils/text/decode_text.ts";

export interface Credentials {
  readonly username: string;
  readonly password: string;
}

const userInfo = /^([a-z][a-z\d+.-]*:\/\/)(?:([^/?#]*)@)?/i;

/** The user name and password that a link carries. */
export function basicAuthOf(link: string): Credentials | null {
  const found = userInfo.exec(link.trim())?.[2];
  if (!found) return null;
  const [username = "", ...password] = found.split(":");
  return { username: decodeUserInfo(username), password: decodeUserInfo(password.join(":")) };
}

/** Every other byte of the link stays as it is. */
export function withBasicAuth(link: string, { username, password }: Credentials): string {
  return link.trim().replace(userInfo, (_, scheme) => `${scheme}${encode(username)}:${encode(password)}@`);
}

/** The link as it may be shown on a screen. */
export const withMaskedPassword = (link: string): string =>
  link.trim().replace(userInfo, (start) => start.replace(/(:\/\/[^:]*:).+@/, "$1***@"));

const encode = (text: string) => encodeURIComponent(text.toWellFormed());

const decodeUserInfo = (text: string) => decodePercent(text) ?? text;
