import { once } from "node:events";
import { type ClientHttp2Session, type ClientHttp2Stream, connect, type IncomingHttpHeaders } from "node:http2";
import type { HttpAnswer, HttpCall } from "./http_call.ts";
import { networkError } from "./network_error.ts";
import { openSocket, type Way } from "./open_socket.ts";

/** Requests that go the same way to the same place share one connection. */
export class Http2Client {
  readonly #sessions = new Map<string, Promise<ClientHttp2Session>>();
  readonly #end = new AbortController();

  async call({ url, method, headers, way, body, signal, sent }: HttpCall): Promise<HttpAnswer> {
    const session = await this.#session(url, way);
    signal.throwIfAborted();
    const stream = session.request(
      { ":method": method, ":path": url.pathname + url.search, ...Object.fromEntries(headers) },
      { endStream: !body, signal },
    );
    stream.once("finish", sent);
    body?.pipe(stream);

    let trailers: IncomingHttpHeaders = {};
    stream.once("trailers", (received) => {
      trailers = received;
    });
    const answer = await new Promise<IncomingHttpHeaders>((resolve, reject) => {
      stream.once("response", resolve);
      stream.on("error", reject);
      stream.once("close", () => reject(cut()));
    });
    return {
      status: Number(answer[":status"]),
      headers: inPairs(answer),
      body: wholeBody(stream),
      trailers: () => inPairs(trailers),
    };
  }

  close() {
    this.#end.abort();
  }

  #session(url: URL, way: Way) {
    const key = JSON.stringify([url.origin, way]);
    const known = this.#sessions.get(key);
    if (known) return known;

    const opening = openSocket(url, way, "h2", this.#end.signal).then(
      (socket) => connect(url.origin, { createConnection: () => socket }).on("error", () => {}), // its streams report it
    );
    const forget = () => this.#sessions.delete(key);
    this.#sessions.set(key, opening);
    opening.then((session) => session.once("goaway", forget).once("close", forget), forget);
    return opening;
  }
}

async function* wholeBody(stream: ClientHttp2Stream) {
  yield* stream.iterator({ destroyOnReturn: false });
  // Left before it has closed by itself, a stream is reset, and servers turn away clients that reset a lot.
  if (stream.writableEnded && !stream.destroyed) await once(stream, "close");
  // A connection that is cut ends its streams as if they were complete.
  if (stream.rstCode) throw cut();
}
const cut = () => networkError("reset", "the connection was cut");

const inPairs = (headers: IncomingHttpHeaders) =>
  Object.entries(headers).flatMap(([name, value]) =>
    name.startsWith(":") ? [] : [value ?? []].flat().map((one) => [name, one] as const),
  );
