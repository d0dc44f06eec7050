import {
  catchError,
  defer,
  firstValueFrom,
  fromEvent,
  map,
  merge,
  NEVER,
  type Observable,
  of,
  retry,
  switchMap,
  throwError,
  timer,
  toArray,
} from "rxjs";
import { infraLogger } from "../logger/logger.ts";
import { isPortOpen } from "../platform/is_port_open.ts";
import type { Headers, HttpEvent, HttpRequest, Network } from "../platform/network.ts";
import { proxyUser } from "../utils/proxy_secret.ts";
import { asHttpClientError, HttpClientError } from "./http_client_error.ts";

interface GetOptions {
  /** Its abort ends the request at once. */
  readonly signal?: AbortSignal | undefined;
  /**
   * While the proxy is open, through it or not at all: for who must not see the user's own address.
   * "evenClosed" fails without the proxy.
   */
  readonly proxyOnly?: boolean | "evenClosed";
  /** Around the core, even while it runs. */
  readonly directOnly?: boolean;
}

const logger = infraLogger("DioHttpClient");
const timeout = 15_000;

/** Sends the app's own requests, through the running core's local proxy where there is one. */
export class DioHttpClient {
  readonly userAgent: string;
  /** Empty while the local proxy lets everybody in. */
  proxySecret = "";
  readonly #network: Network;
  #proxyPort = 0;

  constructor(network: Network, userAgent: string) {
    this.#network = network;
    this.userAgent = userAgent;
  }

  get proxyPort(): number {
    return this.#proxyPort;
  }

  setProxyPort(port: number): void {
    logger.debug(`setting proxy port: [${port}]`);
    this.#proxyPort = port;
  }

  /** The answer's text. Throws an `HttpClientError`, also for a status outside of 200 to 299. */
  get(url: string, { signal, proxyOnly = false, directOnly = false }: GetOptions = {}): Promise<string> {
    const direct = this.#request(url);
    const proxied = this.#request(url, {
      port: this.#proxyPort,
      ...(this.proxySecret && { user: proxyUser, password: this.proxySecret }),
    });
    const proxiedElseDirect = proxied.pipe(
      catchError((error: HttpClientError) => (error.kind === "connectionError" ? direct : throwError(() => error))),
    );
    const answer = defer(async () => !directOnly && (await isPortOpen(this.#network, this.#proxyPort))).pipe(
      map((isProxyOpen) =>
        isProxyOpen || proxyOnly === "evenClosed" ? (proxyOnly ? proxied : proxiedElseDirect) : direct,
      ),
      switchMap((route) => route.pipe(retry({ count: 2, delay: waitIfPassing }))),
    );
    return firstValueFrom(merge(cancellation(signal), answer));
  }

  #request(url: string, proxy?: HttpRequest["proxy"]): Observable<string> {
    return defer(() => {
      const headers: Headers = [["User-Agent", this.userAgent], ...authorizationOf(url)];
      return this.#network.request({ url, headers, proxy, sendTimeout: timeout, receiveTimeout: timeout });
    }).pipe(
      toArray(),
      switchMap(readText),
      catchError((error) => throwError(() => asHttpClientError(error))),
    );
  }
}

/** A header of its own, since no redirect carries that one to another host. */
function authorizationOf(url: string): Headers {
  const { username, password } = new URL(url);
  if (!username && !password) return [];
  const bytes = new TextEncoder().encode(`${decodeURIComponent(username)}:${decodeURIComponent(password)}`);
  return [["authorization", `Basic ${btoa(String.fromCharCode(...bytes))}`]];
}

async function readText(events: readonly HttpEvent[]): Promise<string> {
  const { status, text } = await readAnswer(events);
  if (status < 200 || status > 299) throw new HttpClientError("badResponse", `HTTP ${status}`);
  return text;
}

/** The whole answer of the events of one request. */
export async function readAnswer(events: readonly HttpEvent[]) {
  const status = events.find((event) => event.kind === "head")?.status ?? 0;
  const chunks = events.flatMap((event) => (event.kind === "data" ? [event.bytes as Uint8Array<ArrayBuffer>] : []));
  return { status, text: await new Blob(chunks).text() };
}

function waitIfPassing(error: HttpClientError, count: number): Observable<unknown> {
  return error.kind === "connectionError" || error.kind === "timeout" ? timer(count * 1000) : throwError(() => error);
}

function cancellation(signal: AbortSignal | undefined): Observable<never> {
  if (!signal) return NEVER;
  const abort: Observable<unknown> = signal.aborted ? of(true) : fromEvent(signal, "abort");
  return abort.pipe(
    map(() => {
      throw new HttpClientError("cancelled", "the request was cancelled");
    }),
  );
}
