/**
 * State that arrives: each kind still holds the value before it, so that a view never has to go blank.
 * `busy` tells that something newer is on its way.
 */
export type AsyncValue<T> =
  | { readonly kind: "loading"; readonly busy: boolean; readonly value?: T; readonly error?: unknown }
  | { readonly kind: "data"; readonly busy: boolean; readonly value: T; readonly error?: unknown }
  | { readonly kind: "error"; readonly busy: boolean; readonly value?: T; readonly error: unknown };

export const asyncLoading: AsyncValue<never> = { kind: "loading", busy: true };

export const asyncData = <T>(value: T): AsyncValue<T> => ({ kind: "data", busy: false, value });

/** The value before the error stays at hand. */
export const asyncError = <T>(error: unknown, before?: AsyncValue<T>): AsyncValue<T> => ({
  ...before,
  kind: "error",
  busy: false,
  error,
});

/** The value at hand, or an error that says why there is none. */
export function requireValue<T>(state: AsyncValue<T>): T {
  if ("value" in state) return state.value as T;
  throw state.kind === "error" ? state.error : new Error("not loaded yet");
}
