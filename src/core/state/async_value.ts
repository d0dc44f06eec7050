/**
 * Asynchronous state. Each kind still holds the previous value, so that a view never has to go blank.
 * `busy` is true while a newer value is being loaded.
 */
export type AsyncValue<T> =
  | { readonly kind: "loading"; readonly busy: boolean; readonly value?: T; readonly error?: unknown }
  | { readonly kind: "data"; readonly busy: boolean; readonly value: T; readonly error?: unknown }
  | { readonly kind: "error"; readonly busy: boolean; readonly value?: T; readonly error: unknown };

export const asyncLoading: AsyncValue<never> = { kind: "loading", busy: true };

export const asyncData = <T>(value: T): AsyncValue<T> => ({ kind: "data", busy: false, value });

/** An error state that keeps the previous value. */
export const asyncError = <T>(error: unknown, before?: AsyncValue<T>): AsyncValue<T> => ({
  ...before,
  kind: "error",
  busy: false,
  error,
});

/** Returns the current or previous value, and throws when there is none. */
export function requireValue<T>(state: AsyncValue<T>): T {
  if ("value" in state) return state.value as T;
  throw state.kind === "error" ? state.error : new Error("not loaded yet");
}
