import type { Observable } from "rxjs";
import type { EventChannels, MethodChannels } from "./channel_table.ts";

export type ArgumentsOf<Method> = Method extends (...args: infer Arguments) => unknown ? Arguments : never;
export type AnswerOf<Method> = Method extends (...args: never) => infer Answer ? Answer : never;

/**
 * Gives access to the channels of `channel_table.ts`. The compiler can't check a native shell, so callers still check
 * what arrives.
 */
export interface Channels {
  /** Calls a method. A device that doesn't know the channel or the method answers null. */
  invoke<Channel extends keyof MethodChannels, Method extends keyof MethodChannels[Channel] & string>(
    channel: Channel,
    method: Method,
    ...args: ArgumentsOf<MethodChannels[Channel][Method]>
  ): Promise<AnswerOf<MethodChannels[Channel][Method]> | null>;
  /** Subscribes to a channel's events. A device that doesn't know the channel completes the stream at once. */
  events<Channel extends keyof EventChannels>(channel: Channel): Observable<EventChannels[Channel]>;
}
