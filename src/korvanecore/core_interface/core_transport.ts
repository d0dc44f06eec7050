import { Code, ConnectError, type Transport } from "@connectrpc/connect";
import type { UniversalClientFn } from "@connectrpc/connect/protocol";
import { catchError, EMPTY, from, fromEvent, takeUntil, throwError } from "rxjs";
import type { HttpEvent, HttpRequest, Network } from "../../core/platform/network.ts";
import { iterate } from "../../core/utils/async/iterate.ts";
import { createListTransport } from "./outbound_lists.ts";

const noLimit = 0xffffffff; // the largest length that a gRPC message header can hold

/** Creates a gRPC transport to a local core. The page encodes the messages; the device sends the HTTP/2 requests. */
export const createCoreTransport = (network: Network, port: number, tls: HttpRequest["tls"]): Transport =>
  createListTransport({
    baseUrl: `https://127.0.0.1:${port}`,
    httpClient: httpClient(network, tls),
    useBinaryFormat: true,
    interceptors: [],
    acceptCompression: [],
    sendCompression: null,
    compressMinBytes: noLimit,
    readMaxBytes: noLimit,
    writeMaxBytes: noLimit,
  });

const httpClient =
  (network: Network, tls: HttpRequest["tls"]): UniversalClientFn =>
  async ({ url, method, header, body = EMPTY, signal = new AbortController().signal }) => {
    signal.throwIfAborted();
    const request: HttpRequest = { url, method, headers: [...header], version: "2", tls };
    const answer = network.request(request, from(body)).pipe(
      takeUntil(fromEvent(signal, "abort")),
      catchError((error) => throwError(() => unavailable(error.message, error))),
    );
    const events = iterate(answer);
    const head = (await events.next()).value;
    if (head?.kind !== "head") throw unavailable("the core did not answer");
    const responseHeader = new Headers(head.headers as [string, string][]);
    const trailer = new Headers();
    return { status: head.status, header: responseHeader, body: bodyOf(events, responseHeader, trailer), trailer };
  };

/** Yields the chunks of the response body, and fills `trailer` when the body ends. */
async function* bodyOf(events: AsyncIterable<HttpEvent>, header: Headers, trailer: Headers) {
  for await (const event of events) {
    if (event.kind === "data") yield event.bytes;
    if (event.kind === "end") {
      for (const [name, value] of event.trailers) trailer.append(name, value);
      // A response that ends without a gRPC status was cut off, for example because the core died.
      if (!trailer.has("grpc-status") && !header.has("grpc-status")) throw unavailable("the core broke off");
    }
  }
}

const unavailable = (message: string, cause?: unknown) =>
  new ConnectError(message, Code.Unavailable, undefined, undefined, cause);
