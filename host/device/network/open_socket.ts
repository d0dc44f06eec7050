import { X509Certificate } from "node:crypto";
import { once } from "node:events";
import { request } from "node:http";
import { connect, isIP, isIPv6, type Socket } from "node:net";
import { addAbortSignal } from "node:stream";
import * as tls from "node:tls";
import type { Endpoint, HttpRequest } from "../../../src/core/platform/network.ts";
import { standInFor } from "../../outside/outside_services.ts";
import { networkError } from "./network_error.ts";

export type Way = Pick<HttpRequest, "proxy" | "tls">;

/** Connects to the place of an address, with TLS where the address says so. The signal ends the socket at any time. */
export async function openSocket(url: URL, way: Way, protocol: "http/1.1" | "h2", signal: AbortSignal) {
  const standIn = await standInFor(url.hostname, way.proxy ? "proxy" : "device");
  const secure = url.protocol === "https:" && !standIn;
  const place = standIn ?? { host: url.hostname.replace(/[[\]]/g, ""), port: Number(url.port) || (secure ? 443 : 80) };
  const socket = way.proxy
    ? await openTunnel(way.proxy, place, signal)
    : await opened(connect(place), "connect", signal);
  if (!secure) return socket;
  const trusted = way.tls && new X509Certificate(way.tls.trust).fingerprint256;
  const secured = tls.connect(tlsOptions(socket, place.host, protocol, way.tls));
  await opened(secured, "secureConnect", signal);
  if (!trusted || secured.getPeerX509Certificate()?.fingerprint256 === trusted) return secured;
  secured.destroy();
  throw networkError("certificate", "the server shows an unknown certificate");
}

async function opened(socket: Socket, event: string, signal: AbortSignal) {
  socket.on("error", () => {}); // who waits for the socket or reads from it hears of it there
  addAbortSignal(signal, socket);
  await once(socket, event);
  return socket;
}

async function openTunnel(proxy: NonNullable<Way["proxy"]>, place: Endpoint, signal: AbortSignal) {
  const toProxy = await opened(connect(proxy.port, "127.0.0.1"), "connect", signal);
  const target = `${isIPv6(place.host) ? `[${place.host}]` : place.host}:${place.port}`;
  const login = Buffer.from(`${proxy.user ?? ""}:${proxy.password ?? ""}`).toString("base64");
  const asking = request({
    createConnection: () => toProxy,
    method: "CONNECT",
    path: target,
    headers: { host: target, ...(proxy.user && { "proxy-authorization": `Basic ${login}` }) },
  });
  const [{ statusCode }, socket] = (await once(asking.end(), "connect")) as [{ statusCode: number }, Socket];
  if (statusCode === 200) return socket;
  socket.destroy();
  throw networkError("unreachable", `the proxy answered ${statusCode}`);
}

function tlsOptions(socket: Socket, host: string, protocol: string, identity: Way["tls"]): tls.ConnectionOptions {
  const options = { socket, host, servername: isIP(host) ? "" : host, ALPNProtocols: [protocol] };
  // The one certificate that is trusted is compared afterwards. Its dates don't count, since the clock may be wrong.
  return identity ? { ...options, cert: identity.certificate, key: identity.key, rejectUnauthorized: false } : options;
}
