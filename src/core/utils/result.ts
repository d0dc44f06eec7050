/** What an operation that can fail gives: a value, or a failure that says why there is none. */
export type Result<T, F> = { readonly ok: true; readonly value: T } | { readonly ok: false; readonly failure: F };

export function success(): Result<void, never>;
export function success<T>(value: T): Result<T, never>;
export function success(value?: unknown): Result<unknown, never> {
  return { ok: true, value };
}

export function failure<F>(failure: F): Result<never, F> {
  return { ok: false, failure };
}

/** For callers whose own errors are thrown, such as the `build` of an asynchronous notifier. */
export function valueOrThrow<T>(result: Result<T, unknown>): T {
  if (result.ok) return result.value;
  throw result.failure;
}
