import { createServer, type IncomingMessage, type ServerResponse as Response } from "node:http";
import type { AddressInfo } from "node:net";
import { Observable, tap } from "rxjs";
import type { Endpoint, ServerEvent, ServerResponse } from "../../../src/core/platform/network.ts";
import { plainBytes } from "../plain_bytes.ts";
import { inPairs } from "./http1.ts";
import { asNetworkError } from "./network_error.ts";

/** Hands over each request as it came, once its body is complete. */
export const serveHttp = (
  { host, port, bodyLimit = Number.POSITIVE_INFINITY }: Endpoint & { readonly bodyLimit?: number },
  responses: Observable<ServerResponse>,
) =>
  new Observable<ServerEvent>((subscriber) => {
    const fail = (error: unknown) => subscriber.error(asNetworkError(error));
    const waiting = new Map<number, Response>();
    let lastId = 0;

    const handOver = (request: IncomingMessage, response: Response, body: Uint8Array) => {
      const id = ++lastId;
      waiting.set(id, response);
      response.once("close", () => waiting.delete(id));
      subscriber.next({
        kind: "request",
        id,
        remote: { host: request.socket.remoteAddress ?? "", port: request.socket.remotePort ?? 0 },
        method: request.method ?? "",
        target: request.url ?? "",
        headers: inPairs(request.rawHeaders),
        body,
      });
    };
    const server = createServer((request, response) => {
      readBody(request, bodyLimit).then(
        (body) => (body ? handOver(request, response, body) : response.writeHead(413).end()),
        () => {}, // the client went away
      );
    });
    subscriber.add(() => {
      server.close();
      server.closeAllConnections();
    });
    server.on("error", fail);
    server.listen(port, host, () => {
      const { address, port } = server.address() as AddressInfo;
      subscriber.next({ kind: "open", local: { host: address, port } });
    });

    const respond = ({ id, status, headers = [], body }: ServerResponse) => {
      const response = waiting.get(id);
      if (!response) return;
      waiting.delete(id);
      response.statusCode = status;
      for (const [name, value] of headers) response.appendHeader(name, value);
      response.end(body);
    };
    subscriber.add(responses.pipe(tap(respond)).subscribe({ error: fail }));
  });

/** None for a body above the limit. It is still read to its end, since a client only then looks at the answer. */
async function readBody(request: IncomingMessage, limit: number) {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request as AsyncIterable<Buffer>) {
    size += part.length;
    if (size <= limit) parts.push(part);
  }
  return size <= limit ? plainBytes(Buffer.concat(parts)) : null;
}
