/** A test sees the channels without their types when it intercepts every call, whatever its name. */
export interface UntypedChannels {
  invoke(channel: string, method: string, args?: unknown): Promise<unknown>;
}
