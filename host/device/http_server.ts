/*
 * Turns Node's HTTP server into a stream of events whose requests are answered by number.
 * Subscribing to serve opens the port and emits "open", then a "request" for each one that comes
 * in, while its request and response wait in a map. readBody and answer find them there by id.
 * Once the response closes, the entry is gone: a late answer gives false, and a late readBody
 * throws. All servers made here share the map and the counter, so their ids can't clash.
 */
import { type FileHandle, open } from "node:fs/promises";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { finished, pipeline } from "node:stream/promises";
import { Observable } from "rxjs";
import type { HttpServer } from "../../src/core/platform/http_server.ts";
import type { AppFolders } from "./app_folders.ts";
import { inPairs } from "./network/http1.ts";
import { asNetworkError, networkError } from "./network/network_error.ts";
import { plainBytes } from "./plain_bytes.ts";

/** How long a client may go on sending what nobody reads: it only then looks at the answer. */
const untilCut = 3000;

export function createHttpServer(folders: AppFolders): HttpServer {
  const waiting = new Map<number, { readonly request: IncomingMessage; readonly response: ServerResponse }>();
  let lastId = 0;

  return {
    serve: ({ host, port }) =>
      new Observable((subscriber) => {
        const server = createServer({ keepAliveTimeout: 30_000 }, (request, response) => {
          const id = ++lastId;
          // Stored before the event goes out, since a listener may read or answer at once.
          waiting.set(id, { request, response });
          response.once("close", () => waiting.delete(id));
          subscriber.next({
            kind: "request",
            id,
            remote: { host: request.socket.remoteAddress ?? "", port: request.socket.remotePort ?? 0 },
            method: request.method ?? "",
            target: request.url ?? "",
            headers: inPairs(request.rawHeaders),
          });
        });
        subscriber.add(() => {
          server.close();
          // close alone would wait for requests that are still being answered.
          server.closeAllConnections();
        });
        server.on("error", (error) => {
          if (server.listening) return; // it couldn't take one of too many connections
          subscriber.error(asNetworkError(error));
        });
        server.listen(port, host, () => {
          const { address, port } = server.address() as AddressInfo;
          subscriber.next({ kind: "open", local: { host: address, port } });
        });
      }),

    async readBody(id, limit) {
      const { request } = waiting.get(id) ?? {};
      if (!request) throw networkError("reset", "the client went away");
      // A length announced above the limit is refused without reading. Without the header this
      // compares NaN, which is never greater, so the count below decides.
      if (Number(request.headers["content-length"]) > limit) return null;
      const parts: Buffer[] = [];
      let size = 0;
      try {
        // Leaving the loop early would otherwise destroy the request, and with it the connection
        // on which the refusal has to be sent.
        for await (const part of request.iterator({ destroyOnReturn: false })) {
          size += part.length;
          if (size > limit) return null;
          parts.push(part);
        }
      } catch (error) {
        throw asNetworkError(error);
      }
      return plainBytes(Buffer.concat(parts));
    },

    async answer(id, { status, headers = [], body, file }) {
      const { request, response } = waiting.get(id) ?? {};
      if (!request || !response) return false;
      // Opened before the response is touched: if this throws, the caller can still answer the
      // same id with another status.
      const content = file === undefined ? null : await openFile(folders, file);
      response.statusCode = status;
      // Appending keeps headers that come more than once under one name, where setting would keep
      // the last.
      for (const [name, value] of headers) response.appendHeader(name, value);
      // The unread rest of the body is read and thrown away once the answer is out. A request
      // still incomplete after 3000 ms is destroyed; unref keeps this timer from holding the
      // process open.
      response.once("finish", () => {
        request.resume();
        setTimeout(() => request.complete || request.destroy(), untilCut).unref();
      });
      try {
        if (content) return await sendFile(content, response);
        await finished(response.end(body));
        return true;
      } catch {
        return false; // the client went away
      }
    },
  };
}

async function openFile(folders: AppFolders, path: string) {
  try {
    return await open(folders.follow(path));
  } catch (error) {
    throw asNetworkError(error);
  }
}

/** As long as the file is at this moment, though it may grow meanwhile. */
async function sendFile(file: FileHandle, response: ServerResponse) {
  try {
    const { size } = await file.stat();
    response.setHeader("content-length", size);
    // HEAD wants the length without the content, and an empty file would give the stream below an
    // end of -1.
    if (size === 0 || response.req.method === "HEAD") {
      await finished(response.end());
      return true;
    }
    // The end is inclusive: a size of 100 reads the bytes 0 to 99, and what is added later isn't
    // sent. The handle stays open for the finally block to close.
    const content = file.createReadStream({ end: size - 1, autoClose: false });
    await pipeline(content, response);
    if (content.bytesRead === size) return true;
    response.req.socket.destroy(); // the file became shorter, and the client waits for the rest
    return false;
  } finally {
    await file.close();
  }
}
