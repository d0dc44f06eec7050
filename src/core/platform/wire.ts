import { decode, type EncoderOptions, ExtensionCodec, encode } from "@msgpack/msgpack";
import { type BirpcReturn, createBirpc } from "birpc";
import type { Observable, Observer } from "rxjs";
import type { Platform } from "./platform.ts";
import { PlatformError } from "./platform_error.ts";

/** An observable's events cross the socket in this form. */
type StreamEvent = readonly ["next", unknown] | readonly ["error", unknown] | readonly ["complete"];

/** The page calls these functions on the device. */
export interface DeviceSide {
  call(group: string, method: string, args: readonly unknown[]): Promise<unknown>;
  /** With `hasInput`, the call's last argument is a stream that the page sends with `feed`. */
  subscribe(id: number, group: string, method: string, args: readonly unknown[], hasInput: boolean): void;
  feed(id: number, event: StreamEvent): void;
  unsubscribe(id: number): void;
}

/** The device calls this function on the page. */
export interface PageSide {
  emit(id: number, event: StreamEvent): void;
}

type StreamMethods<Group> = {
  [M in keyof Group]: Group[M] extends (...args: never[]) => Observable<unknown> ? M : never;
}[keyof Group];

/** These methods return an observable; all others return a promise. */
export const streamMethods: { readonly [G in keyof Platform]: Readonly<Record<StreamMethods<Platform[G]>, true>> } = {
  channels: { events: true },
  preferences: {},
  files: {},
  database: {},
  network: { request: true, tcp: true, udp: true },
  httpServer: { serve: true },
  device: { lifecycle: true, battery: true, links: true },
  desktop: { windowEvents: true, trayEvents: true },
};

/**
 * The socket may be the browser's WebSocket or that of `host/`, which has the same events. `onBroken` hears of a message
 * that can't be read or answered; without it, that is an uncaught error.
 */
export function createSocketRpc<Remote extends object, Local extends object>(
  socket: Pick<WebSocket, "send" | "binaryType" | "addEventListener">,
  local: Local,
  onBroken?: () => void,
): BirpcReturn<Remote, Local> {
  socket.binaryType = "arraybuffer";
  return createBirpc<Remote, Local>(local, {
    post: (message) => socket.send(message),
    on: (receive) => socket.addEventListener("message", ({ data }) => Promise.resolve(receive(data)).catch(onBroken)),
    serialize: (message) => encode(message, codecOptions),
    deserialize: (message) => decode(message as ArrayBuffer, codecOptions),
    timeout: -1,
  });
}

const extensionCodec = new ExtensionCodec();
extensionCodec.register({
  type: 1, // Without this extension an error would arrive as an empty object.
  encode: (value) => (value instanceof Error ? encode([(value as { code?: unknown }).code, value.message]) : null),
  decode: (bytes) => {
    const [code, message] = decode(bytes) as [unknown, string];
    return typeof code === "string" ? new PlatformError(code, message) : new Error(message);
  },
});
const codecOptions = { extensionCodec, useBigInt64: true, ignoreUndefined: true } satisfies EncoderOptions & object;

export function deliver([kind, value]: StreamEvent, to: Observer<unknown> | undefined) {
  if (kind === "next") to?.next(value);
  else if (kind === "error") to?.error(value);
  else to?.complete();
}

/** Sends every event of a stream to the other side. Events are dropped once the socket is closed. */
export const forwardEvents = (send: (event: StreamEvent) => Promise<void>): Observer<unknown> => ({
  next: (value) => void send(["next", value]).catch(() => {}),
  error: (error) => void send(["error", error]).catch(() => {}),
  complete: () => void send(["complete"]).catch(() => {}),
});
