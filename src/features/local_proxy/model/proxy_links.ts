import { proxyUser } from "../../../core/utils/proxy_secret.ts";

/** Where apps find a proxy, and what it asks them for. */
export interface ProxyAddress {
  readonly host: string;
  readonly port: number;
  /** Empty when everyone may use it. */
  readonly secret: string;
}

export function socksLink({ host, port, secret }: ProxyAddress, name: string): string {
  const user = secret && `${proxyUser}:${encodeURIComponent(secret)}@`;
  return `socks://${user}${host.includes(":") ? `[${host}]` : host}:${port}#${name}`;
}

/** Sets the proxy up in the messenger that opens it. */
export function telegramLink({ host, port, secret }: ProxyAddress): string {
  const query = new URLSearchParams({ server: host, port: String(port) });
  if (secret) {
    query.set("user", proxyUser);
    query.set("pass", secret);
  }
  return `tg://socks?${query}`;
}
