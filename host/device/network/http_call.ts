import type { Readable } from "node:stream";
import type { Headers as HeaderList } from "../../../src/core/platform/network.ts";
import type { Way } from "./open_socket.ts";

/** One request to one place, before any redirect. */
export interface HttpCall {
  readonly url: URL;
  readonly method: string;
  readonly headers: Headers;
  readonly way: Way;
  readonly body?: Readable;
  /** Ends the request at any time. */
  readonly signal: AbortSignal;
  /** Told once the whole request is on its way. */
  sent(): void;
}

export interface HttpAnswer {
  readonly status: number;
  readonly headers: HeaderList;
  readonly body: AsyncIterable<Buffer>;
  /** Complete after the body. */
  readonly trailers: () => HeaderList;
}
