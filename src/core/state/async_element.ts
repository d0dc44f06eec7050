import { isObservable, type Observable } from "rxjs";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "./async_value.ts";
import { Element, type Outcome } from "./element.ts";
import type { Ref } from "./ref.ts";

export type AsyncSource<T> = T | Promise<T> | Observable<T>;

/** The element of a provider that follows a promise or a stream. Values from an earlier build are ignored. */
export class AsyncElement<T> extends Element<AsyncValue<T>> {
  /** The state during a build. Listeners are notified only when the build is done. */
  #draft: AsyncValue<T> | undefined;
  /** The error for those who await `future` after the stream has ended without a value. */
  #ended: AsyncValue<never> | undefined;
  #pending: Deferred<T> | undefined;
  #settled: { readonly state: AsyncValue<T>; readonly promise: Promise<T> } | undefined;

  /** Resolves with the current value, or with the next one while loading. The promise changes only with the value. */
  get future(): Promise<T> {
    const state = (this.state.kind === "loading" && this.#ended) || this.state;
    if (state.kind === "loading") {
      this.#pending ??= deferred<T>(this.hold());
      return this.#pending.promise;
    }
    if (!this.#settled || !isSameResult(this.#settled.state, state)) this.#settled = { state, promise: settled(state) };
    return this.#settled.promise;
  }

  override set(value: AsyncValue<T>, ref = this.ref) {
    if (this.#draft && ref.isCurrent) this.#draft = value;
    else super.set(value, ref);
  }

  protected override compute(ref: Ref, hasChangedSources: boolean): AsyncValue<T> {
    const before = this.#latest;
    // A changed dependency makes the old value outdated. After a mere refresh it is still valid, and only busy.
    this.#draft = (
      hasChangedSources ? { ...before, kind: "loading", busy: true } : { ...before, busy: true }
    ) as typeof before;
    this.#ended = undefined;
    const fail = (error: unknown) => this.set(asyncError(error, this.#latest), ref);
    try {
      const source = this.builder.build(ref) as AsyncSource<T>;
      if (isObservable(source)) {
        const subscription = source.subscribe({
          next: (value) => this.set(asyncData(value), ref),
          error: fail,
          complete: () => {
            this.#ended = asyncError(new Error("the stream ended without a value"));
            if (this.#latest.kind === "loading") this.#settle(this.#ended);
          },
        });
        ref.onDispose(() => subscription.unsubscribe());
      } else if (source instanceof Promise) {
        source.then((value) => this.set(asyncData(value), ref), fail);
      } else {
        this.set(asyncData(source), ref);
      }
    } catch (error) {
      fail(error);
    }
    const state = this.#draft;
    this.#draft = undefined;
    return state;
  }

  protected override publish(next: Outcome<AsyncValue<T>>): boolean {
    const isNew = super.publish(next);
    if ("value" in next && next.value.kind !== "loading") this.#settle(next.value);
    return isNew;
  }

  get #latest(): AsyncValue<T> {
    if (this.#draft) return this.#draft;
    return this.outcome && "value" in this.outcome ? this.outcome.value : asyncLoading;
  }

  #settle(state: AsyncValue<T>) {
    const pending = this.#pending;
    if (!pending) return;
    this.#pending = undefined;
    this.#settled = { state, promise: pending.promise };
    if (state.kind === "data") pending.resolve(state.value);
    else pending.reject(state.error);
    pending.release();
  }
}

interface Deferred<T> {
  readonly promise: Promise<T>;
  readonly resolve: (value: T) => void;
  readonly reject: (error: unknown) => void;
  readonly release: () => void;
}

function deferred<T>(release: () => void): Deferred<T> {
  let resolve!: (value: T) => void;
  let reject!: (error: unknown) => void;
  const promise = new Promise<T>((onValue, onError) => {
    resolve = onValue;
    reject = onError;
  });
  return { promise: markHandled(promise), resolve, reject, release };
}

const settled = <T>(state: AsyncValue<T>): Promise<T> =>
  state.kind === "data" ? Promise.resolve(state.value) : markHandled(Promise.reject(state.error));

/** Prevents an unhandled rejection: the error is in the state too, so nobody has to await the promise. */
function markHandled<T>(promise: Promise<T>) {
  promise.catch(() => {});
  return promise;
}

const isSameResult = <T>(a: AsyncValue<T>, b: AsyncValue<T>) =>
  a.kind === b.kind && a.value === b.value && a.error === b.error;
