import type { MethodChannels } from "../../src/core/platform/channel_table.ts";
import type { AnswerOf, ArgumentsOf } from "../../src/core/platform/channels.ts";

type Handler<Method> = (...args: ArgumentsOf<Method>) => AnswerOf<Method> | Promise<AnswerOf<Method>>;

/** Holds a handler for every method that the table lists for a channel. */
export type ChannelHandlers<Channel extends keyof MethodChannels> = {
  readonly [Method in keyof MethodChannels[Channel]]: Handler<MethodChannels[Channel][Method]>;
};
