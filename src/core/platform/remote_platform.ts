/*
 * Gives each group of a `Platform` a proxy that makes its methods on demand from the name asked
 * for; `streamMethods` decides whether a call becomes a promise or an observable. A stream takes a
 * fresh number on every subscribing, and its subscriber waits under that number in a shared map
 * for the events that the device emits. Once the socket closes, pending calls, open streams and
 * later uses all fail with the same error.
 */
import { isObservable, Observable, type Subscriber } from "rxjs";
import type { Platform } from "./platform.ts";
import { PlatformError } from "./platform_error.ts";
import { createSocketRpc, type DeviceSide, deliver, forwardEvents, type PageSide, streamMethods } from "./wire.ts";

/** Returns a `Platform` that sends every call to the device at the other end of the socket. */
export function remotePlatform(socket: WebSocket): Platform {
  const subscribers = new Map<number, Subscriber<unknown>>();
  let lastId = 0;
  const device = createSocketRpc<DeviceSide, PageSide>(socket, {
    emit: (id, event) => deliver(event, subscribers.get(id)),
  });
  const disconnected = new PlatformError("disconnected", "the device went away");
  socket.addEventListener("close", () => {
    // Closing comes before the loop, so that a stream resubscribed from an error handler fails at
    // once and isn't added to the map being walked.
    device.$close(disconnected);
    for (const subscriber of subscribers.values()) subscriber.error(disconnected);
  });

  const stream = (group: string, method: string, args: readonly unknown[]) =>
    new Observable((subscriber) => {
      if (device.$closed) return subscriber.error(disconnected);
      const id = ++lastId;
      const input = args.at(-1);
      const hasInput = isObservable(input);
      subscribers.set(id, subscriber);
      device.subscribe.asEvent(id, group, method, hasInput ? args.slice(0, -1) : args, hasInput).catch(() => {});
      // The device must hear of the stream first: an input that emits while it is being subscribed
      // to would otherwise feed a number the device doesn't know.
      if (hasInput) subscriber.add(input.subscribe(forwardEvents((event) => device.feed.asEvent(id, event))));
      return () => {
        subscribers.delete(id);
        device.unsubscribe.asEvent(id).catch(() => {});
      };
    });

  const group = (name: keyof Platform) =>
    new Proxy(
      {},
      {
        get:
          (_, method: string) =>
          (...all: unknown[]) => {
            // Trailing undefined arguments are dropped, since they would arrive as null.
            const args = all.slice(0, all.findLastIndex((arg) => arg !== undefined) + 1);
            if (method in streamMethods[name]) return stream(name, method, args);
            return device.$closed ? Promise.reject(disconnected) : device.call(name, method, args);
          },
      },
    );
  const groups = Object.keys(streamMethods) as (keyof Platform)[];
  return Object.fromEntries(groups.map((name) => [name, group(name)])) as unknown as Platform;
}
