import { EMPTY } from "rxjs";
import type { Channels } from "../../src/core/platform/channels.ts";
import type { Channel } from "./channel.ts";

export function serveChannels(channels: readonly Channel[]): Channels {
  const find = (name: string) => channels.find((channel) => channel.name === name);
  return {
    invoke: async (channel, method, args) => find(channel)?.invoke?.(method, args) ?? null,
    events: (channel) => find(channel)?.events ?? EMPTY,
  };
}
