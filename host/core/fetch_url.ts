import { pipeline } from "node:stream";
import { createBrotliDecompress, createGunzip, createInflate } from "node:zlib";
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { NetworkErrorCode } from "../../src/core/platform/network.ts";
import {
  FetchUrlError,
  type FetchUrlRequest,
  type FetchUrlResponseSchema,
} from "../../src/korvanecore/generated/kcore/fetch_pb.ts";
import type { HttpAnswer } from "../device/network/http_call.ts";
import { callHttp1 } from "../device/network/http1.ts";
import { asNetworkError } from "../device/network/network_error.ts";
import { decodePercent } from "./content/decode.ts";

type Response = MessageInitShape<typeof FetchUrlResponseSchema>;

const mostRedirects = 10;
const mostBytes = 32 * 1024 * 1024;
const unpackers = { gzip: createGunzip, deflate: createInflate, br: createBrotliDecompress };

const kinds: Partial<Record<string, FetchUrlError>> = {
  timeout: FetchUrlError.TIMEOUT,
  dns: FetchUrlError.DNS,
  refused: FetchUrlError.REFUSED,
  reset: FetchUrlError.RESET,
  unreachable: FetchUrlError.UNREACHABLE,
  certificate: FetchUrlError.CERTIFICATE,
  tls: FetchUrlError.TLS,
} satisfies Partial<Record<NetworkErrorCode, FetchUrlError>>;

/** A download that this host gave up. */
class FetchFailure extends Error {
  readonly kind: FetchUrlError;

  constructor(message: string, kind: FetchUrlError = FetchUrlError.OTHER) {
    super(message);
    this.kind = kind;
  }
}

/** Downloads an address; whatever goes wrong is told without it, since a subscription's address is a secret. */
export async function fetchUrl(request: FetchUrlRequest, address: string, cancelled: AbortSignal): Promise<Response> {
  const deadline = AbortSignal.timeout(request.timeoutMs || 30_000);
  const done = new AbortController();
  try {
    return await get(request, address, AbortSignal.any([cancelled, deadline, done.signal]));
  } catch (error) {
    cancelled.throwIfAborted();
    if (deadline.aborted) return { error: FetchUrlError.TIMEOUT, errorDetail: "no answer in time" };
    if (error instanceof FetchFailure) return { error: error.kind, errorDetail: error.message };
    const detail = (error as NodeJS.ErrnoException).code ?? "the download failed";
    return { error: kinds[asNetworkError(error).code] ?? FetchUrlError.OTHER, errorDetail: detail };
  } finally {
    done.abort(); // the connections that led to a redirect are still open
  }
}

async function get(request: FetchUrlRequest, address: string, signal: AbortSignal): Promise<Response> {
  const headers = new Headers(request.headers.map(({ name, value }) => [name, value]));
  if (request.userAgent) headers.set("user-agent", request.userAgent);
  headers.set("accept-encoding", Object.keys(unpackers).join(", "));
  let url = parseAddress(address);
  for (let redirects = 0; redirects <= mostRedirects; redirects++) {
    if (url.username || url.password) headers.set("authorization", basicAuthorization(url));
    const answer = await callHttp1({ url, method: "GET", headers, way: {}, signal, sent: () => {} });
    const location = answer.status >= 300 && answer.status <= 399 && headerOf(answer, "location");
    if (!location) {
      return {
        statusCode: answer.status,
        headers: answer.headers.map(([name, value]) => ({ name: name.toLowerCase(), value: utf8(value) })),
        body: await readBody(answer),
        via: "direct",
      };
    }
    const next = parseAddress(location, url);
    if (next.host !== url.host || (url.protocol === "https:" && next.protocol === "http:")) {
      headers.delete("authorization");
      headers.delete("x-hwid");
    }
    url = next;
  }
  throw new FetchFailure("too many redirects");
}

/** Providers write names as they are; Node.js takes every byte for a character. */
const utf8 = (value: string) => String(Buffer.from(value, "latin1"));

function parseAddress(address: string, base?: URL) {
  const url = URL.canParse(address, base) ? new URL(address, base) : undefined;
  if (url?.protocol === "http:" || url?.protocol === "https:") return url;
  throw new FetchFailure("not an http or https address");
}

function basicAuthorization({ username, password }: URL) {
  return `Basic ${Buffer.from(`${decodePercent(username)}:${decodePercent(password)}`).toString("base64")}`;
}

function headerOf(answer: HttpAnswer, name: string) {
  return answer.headers.find(([key]) => key.toLowerCase() === name)?.[1];
}

function readBody(answer: HttpAnswer) {
  const unpack = unpackers[headerOf(answer, "content-encoding")?.toLowerCase() as keyof typeof unpackers];
  // The reader is no stage of the pipeline, which would report its own abort in place of the reader's failure.
  return readAll(unpack ? pipeline(answer.body, unpack({ chunkSize: 256 * 1024 }), () => {}) : answer.body);
}

async function readAll(source: AsyncIterable<Uint8Array>) {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of source) {
    length += chunk.length;
    if (length > mostBytes) throw new FetchFailure("the answer is larger than 32 MiB", FetchUrlError.TOO_LARGE);
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}
