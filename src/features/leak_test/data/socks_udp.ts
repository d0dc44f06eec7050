import { filter, firstValueFrom, ReplaySubject, Subject, type Subscription, scan } from "rxjs";
import type { Endpoint, Network } from "../../../core/platform/network.ts";
import { ipBytes, ipText, isSameIp } from "../../../core/utils/addresses/ip_bytes.ts";
import { withTimeout } from "../../../core/utils/async/with_timeout.ts";
import { proxyUser } from "../../../core/utils/proxy_secret.ts";
import { askOverUdp, notAsked, type UdpResult, udpTimeout } from "./ask_over_udp.ts";

/** The core's port for this app, on this device; without a secret it lets everybody in. */
export interface LocalSocks {
  readonly port: number;
  readonly secret: string;
}

interface Question<T> {
  /** An IPv4 or IPv6 address. */
  readonly target: string;
  readonly port: number;
  readonly payload: Uint8Array;
  readonly accept: (answer: Uint8Array) => T | null;
}

const loopback = "127.0.0.1";
/** In bytes, by the type that SOCKS gives them; names tell their own length. */
const addressSizes: Readonly<Record<number, number>> = { 1: 4, 4: 16 };

/** Asks one question over UDP through the core. Never fails. */
export async function socksUdpExchange<T>(
  network: Network,
  socks: LocalSocks,
  { target, port, payload, accept }: Question<T>,
): Promise<UdpResult<T>> {
  const connection = new SocksConnection(network, socks.port);
  try {
    const result = await askOverUdp(network, {
      from: loopback,
      async prepare(local) {
        await connection.signIn(socks.secret);
        const remote = await connection.associate(local.port);
        return { remote, bytes: Uint8Array.of(0, 0, 0, ...addressOf(target, port), ...payload) };
      },
      read(datagram) {
        const relayed = unpack(datagram);
        return relayed && accept(relayed.payload);
      },
      isGenuine(datagram) {
        const sender = unpack(datagram)?.sender;
        return !sender || (sender.port === port && isSameIp(sender.host, target));
      },
    });
    return result.answer === null && connection.isClosed ? notAsked : result;
  } finally {
    connection.close();
  }
}

function addressOf(ip: string, port: number): number[] {
  const bytes = ipBytes(ip);
  return [bytes.length === 4 ? 1 : 4, ...bytes, port >> 8, port & 0xff];
}

/** The relay puts the sender in front of an answer; many only write a name there, or no address at all. */
function unpack(datagram: Uint8Array): { readonly sender: Endpoint | null; readonly payload: Uint8Array } | null {
  const [type = 0, nameLength = 0] = datagram.subarray(3);
  const portAt = 4 + (type === 3 ? 1 + nameLength : (addressSizes[type] ?? Number.POSITIVE_INFINITY));
  if (datagram.length < portAt + 2) return null;
  const address = datagram.subarray(4, portAt);
  const [high = 0, low = 0] = datagram.subarray(portAt);
  const isNamed = type !== 3 && address.some((byte) => byte !== 0);
  const sender = isNamed ? { host: ipText(address), port: high * 256 + low } : null;
  return { sender, payload: datagram.subarray(portAt + 2) };
}

/** The relay works for as long as this connection is open. */
class SocksConnection {
  readonly #outgoing = new Subject<Uint8Array>();
  /** All that came so far; nothing yet is the news that it is open. */
  readonly #received = new ReplaySubject<readonly number[]>(1);
  readonly #subscription: Subscription;
  #readCount = 0;

  constructor(network: Network, port: number) {
    this.#subscription = network
      .tcp({ host: loopback, port, timeout: udpTimeout }, this.#outgoing)
      .pipe(scan((all: readonly number[], event) => (event.kind === "data" ? [...all, ...event.bytes] : all), []))
      .subscribe(this.#received);
  }

  get isClosed(): boolean {
    return this.#subscription.closed;
  }

  async signIn(secret: string): Promise<void> {
    await this.#read(0);
    this.#outgoing.next(Uint8Array.of(5, 1, secret ? 2 : 0));
    const [, method] = await this.#read(2);
    if (method === 0) return;
    if (method !== 2) throw new Error("socks: no common way to sign in");
    const credentials = [proxyUser, secret].map((text) => new TextEncoder().encode(text));
    this.#outgoing.next(Uint8Array.of(1, ...credentials.flatMap((bytes) => [bytes.length, ...bytes])));
    const [, refusal] = await this.#read(2);
    if (refusal !== 0) throw new Error("socks: the password was refused");
  }

  /** Where the relay takes what is sent from this port of the device. */
  async associate(localPort: number): Promise<Endpoint> {
    this.#outgoing.next(Uint8Array.of(5, 3, 0, ...addressOf(loopback, localPort)));
    const [, refusal, , type] = await this.#read(4);
    if (refusal !== 0) throw new Error("socks: no relay");
    const length = type === 3 ? (await this.#read(1))[0] : addressSizes[type ?? 0];
    if (length === undefined) throw new Error("socks: bad address");
    const address = await this.#read(length);
    const [high = 0, low = 0] = await this.#read(2);
    if (high === 0 && low === 0) throw new Error("socks: no relay");
    const isNamed = type === 1 && address.some((byte) => byte !== 0);
    return { host: isNamed ? address.join(".") : loopback, port: high * 256 + low };
  }

  close(): void {
    this.#subscription.unsubscribe();
  }

  async #read(count: number): Promise<readonly number[]> {
    const start = this.#readCount;
    this.#readCount += count;
    const enough = this.#received.pipe(filter((all) => all.length >= this.#readCount));
    return (await withTimeout(firstValueFrom(enough), udpTimeout, "socks: no answer")).slice(start, this.#readCount);
  }
}
