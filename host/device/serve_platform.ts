/*
 * Lets the page behind a WebSocket use the device. A call is answered once; a stream sends events
 * under the number that the page chose, and running keeps its subscription and its input by that
 * number, for feed and unsubscribe to find. Both kinds pass through find, which turns two names
 * from the page into a bound method or throws.
 */
import { type Observable, Subject, type Subscription } from "rxjs";
import type { WebSocket } from "ws";
import type { Network } from "../../src/core/platform/network.ts";
import type { Platform } from "../../src/core/platform/platform.ts";
import { PlatformError } from "../../src/core/platform/platform_error.ts";
import {
  createSocketRpc,
  type DeviceSide,
  deliver,
  forwardEvents,
  type PageSide,
  streamMethods,
} from "../../src/core/platform/wire.ts";
import { gatherPieces } from "./network/gather_pieces.ts";

/** Answers one page. All that it subscribed to ends with its socket. */
export function servePlatform(socket: WebSocket, device: Platform) {
  const request: Network["request"] = (...call) => gatherPieces(device.network.request(...call));
  const platform = { ...device, network: { ...device.network, request } };
  const running = new Map<number, { output: Subscription; input?: Subject<unknown> }>();

  const unsubscribe = (id: number) => {
    running.get(id)?.output.unsubscribe();
    running.delete(id);
  };

  const served: DeviceSide = {
    call: async (group, method, args) => find(platform, "call", group, method)(...args),
    subscribe(id, group, method, args, hasInput) {
      unsubscribe(id); // nothing else could end a stream whose number is used again
      const input = hasInput ? new Subject<unknown>() : undefined;
      // The callback reads page only when an event comes, as page is assigned further down.
      const events = forwardEvents((event) => page.emit.asEvent(id, event));
      try {
        const open = find(platform, "stream", group, method);
        const output = (open(...args, ...(input ? [input] : [])) as Observable<unknown>).subscribe(events);
        // A stream that ended while it was being subscribed to would otherwise stay in the map.
        if (!output.closed) running.set(id, { output, input });
      } catch (error) {
        events.error(error);
      }
    },
    feed: (id, event) => deliver(event, running.get(id)?.input),
    unsubscribe,
  };
  const page = createSocketRpc<PageSide, DeviceSide>(socket as unknown as globalThis.WebSocket, served, () =>
    socket.close(1007, "not a valid message"),
  );
  socket.on("close", () => {
    for (const { output } of running.values()) output.unsubscribe();
  });
}

function find(platform: Platform, kind: "call" | "stream", group: string, method: string) {
  // Without the check for own keys, a group called "constructor" would reach what objects inherit.
  const methods = Object.hasOwn(streamMethods, group) ? platform[group as keyof Platform] : undefined;
  const found = (methods as Record<string, unknown> | undefined)?.[method];
  // Names such as "toString" are functions on every group, but no methods of the device.
  if (typeof found !== "function" || method in Object.prototype) {
    throw new PlatformError("unknown_method", `the device has no ${group}.${method}`);
  }
  // "in" binds tighter than "!==": a stream asked for as a call gives true !== false, and is
  // refused.
  if (method in streamMethods[group as keyof Platform] !== (kind === "stream")) {
    throw new PlatformError("unknown_method", `${group}.${method} is not a ${kind}`);
  }
  return found.bind(methods) as (...args: readonly unknown[]) => unknown;
}
