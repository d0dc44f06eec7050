import { isObservable, type Observable } from "rxjs";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "./async_value.ts";
import { Element, type Outcome } from "./element.ts";
import type { Ref } from "./ref.ts";

export type AsyncSource<T> = T | Promise<T> | Observable<T>;

/** Follows a promise or a stream; whatever a former build still delivers goes nowhere. */
export class AsyncElement<T> extends Element<AsyncValue<T>> {
  /** The state while it is built, of which nobody hears before it is done. */
  #draft: AsyncValue<T> | undefined;
  /** Why no value will come any more. */
  #ended: AsyncValue<never> | undefined;
  #awaited: Awaited<T> | undefined;
  #settled: { readonly state: AsyncValue<T>; readonly promise: Promise<T> } | undefined;

  /** The value, or the next one while it loads. It stays the same promise until there is another value. */
  get future(): Promise<T> {
    const state = (this.state.kind === "loading" && this.#ended) || this.state;
    if (state.kind === "loading") {
      this.#awaited ??= awaited<T>(this.hold());
      return this.#awaited.promise;
    }
    if (!this.#settled || !isSameResult(this.#settled.state, state)) this.#settled = { state, promise: settled(state) };
    return this.#settled.promise;
  }

  override set(value: AsyncValue<T>, ref = this.ref) {
    if (this.#draft && ref.isCurrent) this.#draft = value;
    else super.set(value, ref);
  }

  protected override compute(ref: Ref, hasNews: boolean): AsyncValue<T> {
    const before = this.#latest;
    // Built on something new, the old value no longer holds; otherwise it stays what it is.
    this.#draft = (hasNews ? { ...before, kind: "loading", busy: true } : { ...before, busy: true }) as typeof before;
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
    const awaited = this.#awaited;
    if (!awaited) return;
    this.#awaited = undefined;
    this.#settled = { state, promise: awaited.promise };
    if (state.kind === "data") awaited.resolve(state.value);
    else awaited.reject(state.error);
    awaited.release();
  }
}

interface Awaited<T> {
  readonly promise: Promise<T>;
  readonly resolve: (value: T) => void;
  readonly reject: (error: unknown) => void;
  readonly release: () => void;
}

function awaited<T>(release: () => void): Awaited<T> {
  let resolve!: (value: T) => void;
  let reject!: (error: unknown) => void;
  const promise = new Promise<T>((yes, no) => {
    resolve = yes;
    reject = no;
  });
  return { promise: heard(promise), resolve, reject, release };
}

const settled = <T>(state: AsyncValue<T>): Promise<T> =>
  state.kind === "data" ? Promise.resolve(state.value) : heard(Promise.reject(state.error));

/** The error is in the state for all to see; that nobody awaits it here is no fault. */
function heard<T>(promise: Promise<T>) {
  promise.catch(() => {});
  return promise;
}

const isSameResult = <T>(a: AsyncValue<T>, b: AsyncValue<T>) =>
  a.kind === b.kind && a.value === b.value && a.error === b.error;
