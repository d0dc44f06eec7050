import { EMPTY, from, mergeMap, type Observable, of, switchMap } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import type { HttpServer, ServerRequest } from "../../../core/platform/http_server.ts";
import type { Headers } from "../../../core/platform/network.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { isLocalNetwork } from "../../../core/utils/addresses/is_local_network.ts";
import { lanAddressProvider } from "./lan_address.ts";

const logger = appLogger("LanServer");

export interface LanRequest {
  readonly method: string;
  readonly query: URLSearchParams;
  readonly remoteAddress: string;
  /** By its name in lower case. */
  header(name: string): string | undefined;
  /** Null when there are more bytes than that. */
  readBody(limit: number): Promise<Uint8Array | null>;
}

export interface LanAnswer {
  readonly status: number;
  readonly headers?: Headers;
  /** Plain text when left out. */
  readonly type?: string;
  /** What the status means when left out. */
  readonly text?: string;
  /** The path of a file to send instead of a text. */
  readonly file?: string;
  /** Called when all of it went out. */
  readonly onSent?: () => void;
}

/** What other devices on the local network find here. */
export interface LanSite {
  /** Of its address. There is a secret in it, which only this device's screen shows. */
  readonly path: string;
  /** Whether a path leads here; who asks for another finds nothing. */
  isAt(path: string): boolean;
  answer(request: LanRequest): LanAnswer | Promise<LanAnswer>;
  /** Called when somebody on the network asks for another address. */
  missed?(path: string): void;
  /** What a request is answered with when handling it fails; 500 when left out. */
  readonly failureStatus?: number;
}

/** This device has no address at which others on a local network reach it. */
export class NoLocalNetwork extends Error {}

/** Opens the site to the local network, and to nobody else, while somebody subscribes. Gives its address. */
export function serveOnLan(ref: Reader, site: LanSite): Observable<string> {
  const { httpServer } = ref.read(platformProvider);
  return from(ref.read(lanAddressProvider.future)).pipe(
    switchMap((address) => {
      if (!address || !isLocalNetwork(address)) throw new NoLocalNetwork("no address on a local network");
      let authority = "";
      return httpServer.serve({ host: address, port: 0 }).pipe(
        mergeMap((event) => {
          if (event.kind === "request") {
            void respond(site, httpServer, event, () => answerFrom(site, authority, httpServer, event));
            return EMPTY;
          }
          const { host, port } = event.local;
          authority = new URL(`http://${host.includes(":") ? `[${host}]` : host}:${port}`).host;
          return of(`http://${authority}${site.path}`);
        }),
      );
    }),
  );
}

async function answerFrom(
  site: LanSite,
  authority: string,
  server: HttpServer,
  { id, remote, method, target, headers }: ServerRequest,
): Promise<LanAnswer> {
  if (!isLocalNetwork(remote.host)) return { status: 404 };
  const [path = "", query] = target.split(/\?(.*)/s);
  const header = (name: string) => headers.find(([other]) => other.toLowerCase() === name)?.[1];
  // Any web site can have a name of its own lead here; its pages could then read the answers.
  const isMeant = header("host")?.toLowerCase() === authority;
  if (!site.isAt(path) || !isMeant) {
    site.missed?.(path);
    return { status: 404 };
  }
  return site.answer({
    method,
    query: new URLSearchParams(query),
    remoteAddress: remote.host,
    header,
    readBody: (limit) => server.readBody(id, limit),
  });
}

async function respond(site: LanSite, server: HttpServer, { id }: ServerRequest, getAnswer: () => Promise<LanAnswer>) {
  const send = ({ status, headers = [], type = "text/plain; charset=utf-8", text, file }: LanAnswer) =>
    server.answer(id, {
      status,
      headers: [...secureHeaders, ["content-type", type], ...headers],
      ...(file === undefined ? { body: new TextEncoder().encode(text ?? meanings[status]) } : { file }),
    });
  try {
    const answer = await getAnswer();
    if (await send(answer)) answer.onSent?.();
  } catch (error) {
    logger.warning("error answering a request", error);
    await send({ status: site.failureStatus ?? 500 }).catch(() => {}); // the device is gone
  }
}

/** Takes as long for a guess that is nearly right as for any other. */
export function isSameSecret(guess: string, secret: string): boolean {
  let difference = guess.length ^ secret.length;
  for (let i = 0; i < secret.length; i++) difference |= guess.charCodeAt(i) ^ secret.charCodeAt(i);
  return difference === 0;
}

const meanings: Readonly<Record<number, string>> = {
  400: "Bad request",
  404: "Not found",
  405: "Method not allowed",
  413: "Too large",
  415: "Unsupported media type",
  429: "Too many requests",
  500: "Error",
};

const secureHeaders: Headers = [
  ["cache-control", "no-store"],
  [
    "content-security-policy",
    "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'",
  ],
  ["x-content-type-options", "nosniff"],
  ["x-frame-options", "DENY"],
  ["referrer-policy", "no-referrer"],
];
