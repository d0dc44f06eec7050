import { createSocket } from "node:dgram";
import { isIPv6 } from "node:net";
import { Observable } from "rxjs";
import type { Datagram, Endpoint, UdpEvent } from "../../../src/core/platform/network.ts";
import { udpStandInFor } from "../../outside/udp_services.ts";
import { plainBytes } from "../plain_bytes.ts";
import { asNetworkError } from "./network_error.ts";

export const openUdp = ({ host = "0.0.0.0", port = 0 }: Partial<Endpoint>, outgoing: Observable<Datagram>) =>
  new Observable<UdpEvent>((subscriber) => {
    const fail = (error: unknown) => subscriber.error(asNetworkError(error));
    const socket = createSocket(isIPv6(host) ? "udp6" : "udp4");
    subscriber.add(() => socket.close());
    socket.on("error", fail);
    // A stand-in's answers have to come from the address that it stands in for.
    const standInsAsked = new Map<string, Endpoint>();
    socket.on("message", (bytes, { address, port }) => {
      const remote = standInsAsked.get(`${address} ${port}`) ?? { host: address, port };
      subscriber.next({ kind: "data", remote, bytes: plainBytes(bytes) });
    });
    socket.bind(port, host, () => {
      const local = socket.address();
      subscriber.next({ kind: "open", local: { host: local.address, port: local.port } });
    });
    const send = async ({ remote, bytes }: Datagram) => {
      const standIn = await udpStandInFor(remote.host, "device");
      if (subscriber.closed) return;
      const place = standIn ? { ...standIn, host: `${isIPv6(host) ? "::ffff:" : ""}${standIn.host}` } : remote;
      if (standIn) standInsAsked.set(`${place.host} ${place.port}`, remote);
      socket.send(bytes, place.port, place.host, () => {});
    };
    // A datagram that can't be sent, to port 0 for instance, is lost like any other.
    subscriber.add(outgoing.subscribe({ next: (datagram) => send(datagram).catch(() => {}), error: fail }));
  });
