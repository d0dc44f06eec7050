import { once } from "node:events";
import { type IncomingMessage, request } from "node:http";
import type { HttpAnswer, HttpCall } from "./http_call.ts";
import { openSocket } from "./open_socket.ts";

export async function callHttp1({ url, method, headers, way, body, signal, sent }: HttpCall): Promise<HttpAnswer> {
  const socket = await openSocket(url, way, "http/1.1", signal);
  const outgoing = request({
    createConnection: () => socket,
    method,
    path: url.pathname + url.search,
    headers: { host: url.host, ...Object.fromEntries(headers) },
  });
  outgoing.on("error", () => {}); // after the answer has begun, its reader hears of it
  outgoing.once("finish", sent);
  if (body) body.pipe(outgoing);
  else outgoing.end();
  const [answer] = (await once(outgoing, "response")) as [IncomingMessage];
  return {
    status: answer.statusCode ?? 0,
    headers: inPairs(answer.rawHeaders),
    body: answer,
    trailers: () => inPairs(answer.rawTrailers),
  };
}

export const inPairs = (list: readonly string[]) =>
  Array.from({ length: list.length / 2 }, (_, i) => [list[2 * i] ?? "", list[2 * i + 1] ?? ""] as const);
