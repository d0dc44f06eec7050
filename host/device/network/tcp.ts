import { connect } from "node:net";
import { Observable } from "rxjs";
import type { Endpoint, TcpEvent } from "../../../src/core/platform/network.ts";
import { plainBytes } from "../plain_bytes.ts";
import { asNetworkError, networkError } from "./network_error.ts";
import { keepUntilRead } from "./page_stream.ts";

export const openTcp = (
  { host, port, timeout = 0 }: Endpoint & { readonly timeout?: number },
  outgoing?: Observable<Uint8Array>,
) =>
  new Observable<TcpEvent>((subscriber) => {
    const socket = connect({ host, port });
    subscriber.add(() => socket.destroy());
    socket.setTimeout(timeout, () => socket.destroy(networkError("timeout", "the connection took too long")));
    socket.once("connect", () => {
      socket.setTimeout(0);
      subscriber.next({ kind: "open", local: { host: socket.localAddress ?? "", port: socket.localPort ?? 0 } });
    });
    socket.on("data", (bytes) => subscriber.next({ kind: "data", bytes: plainBytes(bytes) }));
    socket.on("error", (error) => subscriber.error(asNetworkError(error)));
    socket.once("close", () => subscriber.complete());
    if (outgoing) keepUntilRead(outgoing, subscriber).pipe(socket);
  });
