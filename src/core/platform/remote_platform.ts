import { isObservable, Observable, type Subscriber } from "rxjs";
import type { Platform } from "./platform.ts";
import { PlatformError } from "./platform_error.ts";
import { type DeviceSide, deliver, overSocket, type PageSide, sendEvents, streamMethods } from "./wire.ts";

/** The device at the other end of a socket. */
export function remotePlatform(socket: WebSocket): Platform {
  const subscribers = new Map<number, Subscriber<unknown>>();
  let lastId = 0;
  const device = overSocket<DeviceSide, PageSide>(socket, {
    emit: (id, event) => deliver(event, subscribers.get(id)),
  });
  const gone = new PlatformError("disconnected", "the device went away");
  socket.addEventListener("close", () => {
    device.$close(gone);
    for (const subscriber of subscribers.values()) subscriber.error(gone);
  });

  const stream = (group: string, method: string, args: readonly unknown[]) =>
    new Observable((subscriber) => {
      if (device.$closed) return subscriber.error(gone);
      const id = ++lastId;
      const input = args.at(-1);
      const hasInput = isObservable(input);
      subscribers.set(id, subscriber);
      device.subscribe.asEvent(id, group, method, hasInput ? args.slice(0, -1) : args, hasInput).catch(() => {});
      if (hasInput) subscriber.add(input.subscribe(sendEvents((event) => device.feed.asEvent(id, event))));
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
            // Left-out arguments would arrive as null.
            const args = all.slice(0, all.findLastIndex((arg) => arg !== undefined) + 1);
            if (method in streamMethods[name]) return stream(name, method, args);
            return device.$closed ? Promise.reject(gone) : device.call(name, method, args);
          },
      },
    );
  const groups = Object.keys(streamMethods) as (keyof Platform)[];
  return Object.fromEntries(groups.map((name) => [name, group(name)])) as unknown as Platform;
}
