import { createSocket } from "node:dgram";
import { isIPv6 } from "node:net";
import { Observable, tap } from "rxjs";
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
    socket.on("message", (bytes, { address, port }) =>
      subscriber.next({ kind: "data", remote: { host: address, port }, bytes: plainBytes(bytes) }),
    );
    socket.bind(port, host, () => {
      const local = socket.address();
      subscriber.next({ kind: "open", local: { host: local.address, port: local.port } });
    });
    // One that can't be sent is lost like any other.
    const send = async ({ remote, bytes }: Datagram) => {
      const standIn = await udpStandInFor(remote.host, "device");
      if (subscriber.closed) return;
      const place = standIn ? { ...standIn, host: `${isIPv6(host) ? "::ffff:" : ""}${standIn.host}` } : remote;
      socket.send(bytes, place.port, place.host, () => {});
    };
    subscriber.add(outgoing.pipe(tap(send)).subscribe({ error: fail }));
  });
