import { once } from "node:events";
import { createServer, type Socket } from "node:net";
import { Server as HttpProxy } from "proxy-chain";
import { proxyUser, readBytes, serveSocks5 } from "./socks5.ts";

/** A port for the device's own programs; with a secret they have to sign in. */
interface LocalPort {
  readonly name: string;
  readonly port: number;
  readonly secret: string;
}

/** The ports that the options ask for. */
export function localPorts(settings: Readonly<Record<string, unknown>>): readonly LocalPort[] {
  const on = (key: string) => settings[key] === true;
  const inVpn = on("enable-tun") || on("router-mode");
  const mixed = on("enable-mixed-port") && (!inVpn || on("local-proxy-in-vpn"));
  const asksOnDevice = on("local-proxy-auth") && !on("set-system-proxy");
  const shared = String(settings["lan-sharing-password"] ?? "");
  return [
    { name: "mixed-in", port: mixed && settings["mixed-port"], secret: asksOnDevice ? shared : "" },
    { name: "sharing-in", port: on("allow-connection-from-lan") && settings["lan-sharing-port"], secret: shared },
    { name: "app-in", port: settings["app-proxy-port"], secret: String(settings["app-proxy-secret"] ?? "") },
  ].filter((port): port is LocalPort => typeof port.port === "number");
}

/** The open ports of a run. */
export class LocalProxies {
  #open: readonly OpenPort[] = [];

  /** Opens these ports and closes all others; when one can't be opened, everything stays as it was. */
  async open(ports: readonly LocalPort[]) {
    const opened: OpenPort[] = [];
    try {
      for (const { port, secret } of ports) {
        if (!this.#open.some((open) => open.port === port)) opened.push(await OpenPort.listen(port, secret));
      }
    } catch (error) {
      await Promise.all(opened.map((open) => open.close()));
      throw error;
    }
    const all = [...this.#open, ...opened];
    this.#open = all.filter((open) => ports.some(({ port }) => port === open.port));
    for (const open of this.#open) open.secret = ports.find(({ port }) => port === open.port)?.secret ?? "";
    await Promise.all(all.filter((open) => !this.#open.includes(open)).map((open) => open.close()));
  }
}

/** One port for HTTP proxying and SOCKS5, told apart by the first byte; both lead straight to the network. */
class OpenPort {
  readonly port: number;
  secret: string;
  readonly #clients = new Set<Socket>();
  readonly #server = createServer((client) => this.#serve(client));
  readonly #http = new HttpProxy({
    authRealm: "Korvane",
    prepareRequestFunction: ({ username, password }) => ({
      requestAuthentication: this.secret !== "" && !(username === proxyUser && password === this.secret),
    }),
  });

  private constructor(port: number, secret: string) {
    this.port = port;
    this.secret = secret;
  }

  static async listen(port: number, secret: string) {
    const open = new OpenPort(port, secret);
    open.#server.listen(port, "127.0.0.1");
    await once(open.#server, "listening");
    return open;
  }

  async close() {
    const closed = new Promise((resolve) => this.#server.close(resolve));
    for (const client of this.#clients) client.destroy();
    await closed;
  }

  async #serve(client: Socket) {
    this.#clients.add(client);
    client.on("close", () => this.#clients.delete(client));
    client.on("error", () => client.destroy());
    try {
      const first = await readBytes(client, 1);
      client.unshift(first);
      if (first[0] === 5) return await serveSocks5(client, this.secret);
      client.allowHalfOpen = true; // as an HTTP server expects it
      this.#http.server.emit("connection", client);
    } catch {
      client.destroy(); // it left in the middle of a sentence
    }
  }
}
