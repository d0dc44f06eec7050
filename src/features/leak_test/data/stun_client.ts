/*
 * Finds out the public address by sending the same kind of STUN request to several servers at once
 * and taking the first usable answer. Host names are looked up first; then each server gets its
 * own request, either through the SOCKS port or straight from the device. Both ways hand the raw
 * answer to the same parser, which accepts it only with the id of that very request.
 */
import { testServices } from "../../../core/model/leak_test_services.ts";
import type { Network } from "../../../core/platform/network.ts";
import { ipText } from "../../../core/utils/addresses/ip_bytes.ts";
import { withTimeout } from "../../../core/utils/async/with_timeout.ts";
import { askOverUdp, type UdpResult, udpTimeout } from "./ask_over_udp.ts";
import { type LocalSocks, socksUdpExchange } from "./socks_udp.ts";

interface Server {
  readonly address: string;
  readonly port: number;
}

/**
 * Leads the id in each request, has to come back in the answer, and is the first part of the key
 * that hides addresses.
 */
const magicCookie = [0x21, 0x12, 0xa4, 0x42];
const bindingSuccess = 0x0101;
const mappedAddress = 0x0001;
const xorMappedAddress = 0x0020;

/** Asks public STUN servers for the device's public address, as the calls of a browser do. */
export class StunClient {
  readonly #network: Network;

  constructor(network: Network) {
    this.#network = network;
  }

  /** The first answer of any server. Through the core where it is given, else past it. */
  async publicAddress(family: 4 | 6, socks?: LocalSocks | null): Promise<UdpResult<string>> {
    const results = (await this.#findServers(family)).map((server) => this.#ask(server, socks));
    // A result without an answer must become a rejection, or Promise.any would let the first
    // server that failed win over a slower one that answers.
    const answered = results.map(async (result) => {
      if ((await result).answer === null) throw new Error("no answer");
      return result;
    });
    // Reached only when no server answered. One question that got out is enough for asked to be
    // true, which tells silence from not having been able to ask.
    return Promise.any(answered).catch(async () => ({
      asked: (await Promise.all(results)).some(({ asked }) => asked),
      answer: null,
    }));
  }

  async #findServers(family: 4 | 6): Promise<readonly Server[]> {
    const found = await Promise.all(
      testServices.stunServers.map(async ({ host, port }) => {
        const lookup = this.#network.lookup(host, family);
        // A failed or late lookup only removes this server, not the others.
        const [address] = await withTimeout(lookup, udpTimeout, "no address in time").catch(() => []);
        return address ? [{ address, port }] : [];
      }),
    );
    // For IPv6 the known addresses are added even when the lookup worked, so a device whose DNS
    // gives no IPv6 addresses can still ask.
    const fixed = testServices.stunServers.map(({ ipv6, port }) => ({ address: ipv6, port }));
    return [...found.flat(), ...(family === 6 ? fixed : [])];
  }

  #ask({ address, port }: Server, socks?: LocalSocks | null): Promise<UdpResult<string>> {
    const id = crypto.getRandomValues(new Uint8Array(12));
    const request = Uint8Array.of(0, 1, 0, 0, ...magicCookie, ...id);
    const read = (answer: Uint8Array) => parseBindingResponse(answer, id);
    if (socks) {
      return socksUdpExchange(this.#network, socks, { target: address, port, payload: request, accept: read });
    }
    const prepare = async () => ({ remote: { host: address, port }, bytes: request });
    // The local address has to be of the same family as the server's.
    return askOverUdp(this.#network, { from: address.includes(":") ? "::" : "0.0.0.0", prepare, read });
  }
}

/** The address in a server's answer; null for what doesn't answer the request with this id. */
export function parseBindingResponse(bytes: Uint8Array, id: Uint8Array): string | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const key = [...magicCookie, ...id];
  if (bytes.length < 20 || view.getUint16(0) !== bindingSuccess) return null;
  if (key.some((byte, i) => byte !== bytes[4 + i])) return null;

  let plain: string | null = null;
  // The announced length may exceed what arrived, and bytes after the announced end don't count.
  const end = Math.min(bytes.length, 20 + view.getUint16(2));
  for (let start = 20; start + 4 <= end; ) {
    const type = view.getUint16(start);
    const length = view.getUint16(start + 2);
    const value = bytes.subarray(start + 4, start + 4 + length);
    if (start + 4 + length > end) break;
    // Some routers rewrite addresses that they find in datagrams, hence the form that hides it.
    const hidden = type === xorMappedAddress ? readAddress(value, key) : null;
    if (hidden) return hidden;
    if (type === mappedAddress) plain ??= readAddress(value);
    // Values are padded to multiples of 4: one of 3 bytes moves the start by 8, not 7.
    start += 4 + Math.ceil(length / 4) * 4;
  }
  return plain;
}

/**
 * Byte 1 is the family, bytes 2 and 3 are the port, and the address starts at 4. With a key each
 * byte is XORed, so 0xEA with 0x21 gives 203; IPv6 uses up all 16 bytes of cookie and id.
 */
function readAddress(value: Uint8Array, key?: readonly number[]): string | null {
  const size = value[1] === 1 ? 4 : value[1] === 2 ? 16 : null;
  if (size === null || value.length < 4 + size) return null;
  return ipText(value.slice(4, 4 + size).map((byte, i) => byte ^ (key?.[i] ?? 0)));
}
