import { Observable, type Subscriber } from "rxjs";
import type { HttpEvent, HttpRequest } from "../../../src/core/platform/network.ts";
import { plainBytes } from "../plain_bytes.ts";
import type { HttpAnswer, HttpCall } from "./http_call.ts";
import { callHttp1 } from "./http1.ts";
import type { Http2Client } from "./http2.ts";
import { asNetworkError, networkError } from "./network_error.ts";
import { keepUntilRead } from "./page_stream.ts";

/** Sends a request, follows its redirects and gives the answer as it comes. */
export const httpRequest = (http2: Http2Client, request: HttpRequest, body?: Observable<Uint8Array>) =>
  new Observable<HttpEvent>((subscriber) => {
    const limit = timeLimit(subscriber);
    const end = new AbortController();
    subscriber.add(() => end.abort());
    const answerFrom = async (call: HttpCall, redirects: number): Promise<void> => {
      limit(request.sendTimeout);
      const answer = await (request.version === "2" ? http2.call(call) : callHttp1(call));
      const next = request.keepRedirect ? null : redirected(call, answer);
      if (next && redirects === 10) throw networkError("other", "too many redirects");
      if (next) return answerFrom(next, redirects + 1);

      subscriber.next({ kind: "head", url: call.url.href, status: answer.status, headers: answer.headers });
      for await (const bytes of answer.body) {
        limit(request.receiveTimeout);
        subscriber.next({ kind: "data", bytes: plainBytes(bytes) });
      }
      subscriber.next({ kind: "end", trailers: answer.trailers() });
      subscriber.complete();
    };

    const start = async () =>
      answerFrom(
        {
          url: new URL(request.url),
          method: request.method ?? "GET",
          headers: new Headers(request.headers as [string, string][]),
          way: { proxy: request.proxy, tls: request.tls },
          body: body && keepUntilRead(body, subscriber),
          signal: end.signal,
          sent: () => limit(request.receiveTimeout),
        },
        0,
      );
    start().catch((error) => subscriber.error(asNetworkError(error)));
  });

/** Ends the request unless it is called again in time. */
function timeLimit(subscriber: Subscriber<unknown>) {
  let timer: NodeJS.Timeout | undefined;
  subscriber.add(() => clearTimeout(timer));
  return (milliseconds?: number) => {
    clearTimeout(timer);
    if (milliseconds === undefined) return;
    timer = setTimeout(() => subscriber.error(networkError("timeout", "the request took too long")), milliseconds);
  };
}

/** The call that a redirect asks for; none where a body would have to be sent twice. */
function redirected(call: HttpCall, { status, headers }: HttpAnswer): HttpCall | null {
  const location = headers.find(([name]) => name.toLowerCase() === "location")?.[1];
  if (!location || ![301, 302, 303, 307, 308].includes(status) || (call.body && status > 303)) return null;

  const url = new URL(location, call.url);
  const next = { ...call, url, headers: new Headers(call.headers), body: undefined };
  const sameHost = url.host === call.url.host && (url.protocol === "https:" || call.url.protocol === "http:");
  if (!sameHost) for (const name of ["authorization", "cookie"]) next.headers.delete(name);
  if (status > 303 || call.method === "HEAD") return next;
  for (const name of ["content-type", "content-length"]) next.headers.delete(name);
  return { ...next, method: "GET" };
}
