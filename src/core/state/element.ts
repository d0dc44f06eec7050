import { sameValue } from "../utils/same_value.ts";
import type { ProviderContainer } from "./container.ts";
import type { Builder, Provider } from "./provider.ts";
import { Ref } from "./ref.ts";

export type Outcome<T> = { readonly value: T } | { readonly error: unknown };
// biome-ignore lint/suspicious/noExplicitAny: stands for elements of every state
export type AnyElement = Element<any>;

interface Watched {
  readonly source: AnyElement;
  isChanged: () => boolean;
}
export type Listener<T> = (previous: T | undefined, next: T) => void;

/**
 * One provider in one container: its state, what it watches and who watches it.
 *
 * A change first marks all elements that may depend on it. Each marked element then refreshes its sources, and rebuilds
 * only if one of them really changed. So a change that arrives by several paths causes one rebuild, and nobody reads a
 * half-updated state.
 */
export class Element<T> {
  readonly container: ProviderContainer;
  readonly provider: Provider<T>;
  readonly builder: Builder<unknown>;
  version = 0;
  ref: Ref;
  protected outcome: Outcome<T> | undefined;
  #freshness: "fresh" | "unsure" | "stale" = "stale";
  #isBuilding = false;
  #isDisposed = false;
  readonly #watched: Watched[] = [];
  readonly #watchers = new Set<AnyElement>();
  readonly #listeners = new Set<{ readonly call: Listener<T>; readonly since: number }>();
  #holds = 0;
  #disposeTimer: ReturnType<typeof setTimeout> | undefined;
  #disposeAt = 0;

  constructor(container: ProviderContainer, provider: Provider<T>, builder: Builder<unknown>) {
    this.container = container;
    this.provider = provider;
    this.builder = builder;
    builder.element = this;
    this.ref = new Ref(this);
  }

  get state(): T {
    this.refresh();
    if (this.outcome && "value" in this.outcome) return this.outcome.value;
    throw this.outcome ? this.outcome.error : new Error("the provider has no state before its first build is over");
  }

  /** Sets the state from outside a build. The call is ignored when `ref` belongs to an earlier build. */
  set(value: T, ref = this.ref): void {
    if (!ref.isCurrent) return;
    if (this.publish({ value }) && !this.#isBuilding) this.#changed();
  }

  refresh(): void {
    if (this.#freshness === "fresh" || this.#isBuilding || this.#isDisposed) return;
    const hasChangedSources = this.#hasChangedSources();
    if (this.#freshness === "unsure" && !hasChangedSources) this.#freshness = "fresh";
    else this.#build(hasChangedSources);
  }

  refreshIfUsed(): void {
    if (this.#isUsed) this.refresh();
  }

  invalidate(): void {
    this.#freshness = "stale";
    if (this.#isUsed) this.container.refreshLater(this);
    this.#changed();
  }

  watch<S>(source: Element<S>, select?: (state: S) => unknown): unknown {
    source.refresh();
    const { version } = source;
    const watched: Watched = { source, isChanged: () => source.version !== version };
    source.#watchers.add(this);
    this.#watched.push(watched);
    const { state } = source;
    if (!select) return state;
    const seen = select(state);
    watched.isChanged = () => source.version !== version && !sameValue(select(source.state), seen);
    return seen;
  }

  listen(listener: Listener<T>): () => void {
    this.refresh();
    const subscription = { call: listener, since: this.version };
    this.#listeners.add(subscription);
    this.#disposeAt = 0;
    return () => {
      if (this.#listeners.delete(subscription)) this.release();
    };
  }

  /** Keeps the provider alive and up to date until the returned function is called. */
  hold(): () => void {
    this.#holds++;
    return () => {
      this.#holds--;
      this.release();
    };
  }

  /** Schedules the disposal of a provider that is no longer in use. */
  release(minDelay = 0): void {
    const delay = this.provider.disposeDelay;
    if (this.#isUsed || delay === undefined || this.#isDisposed) return;
    const wait = Math.max(delay, minDelay);
    const disposeAt = performance.now() + wait;
    if (disposeAt < this.#disposeAt) return; // A later deadline is set: a rendered view will listen soon.
    this.#disposeAt = disposeAt;
    clearTimeout(this.#disposeTimer);
    const drop = () => {
      if (this.#isUsed || disposeAt !== this.#disposeAt) return;
      this.container.forget(this);
      this.dispose();
    };
    // Disposal waits for the current task: a view that moves or a provider that rebuilds subscribes again at once.
    if (wait === 0) Promise.resolve().then(drop);
    else this.#disposeTimer = setTimeout(drop, wait);
  }

  dispose(): void {
    if (this.#isDisposed) return;
    this.#isDisposed = true;
    clearTimeout(this.#disposeTimer);
    this.ref.end();
    this.#unwatch(this.#watched.splice(0));
  }

  /** Builds the new state. When no source has changed, the rebuild was requested with `invalidate`. */
  protected compute(ref: Ref, _hasChangedSources: boolean): T {
    return this.builder.build(ref) as T;
  }

  protected publish(next: Outcome<T>): boolean {
    const previous = this.outcome;
    if (previous && isSame(this.builder, previous, next)) return false;
    this.outcome = next;
    this.version++;
    if (this.#listeners.size > 0) {
      const { version } = this;
      this.container.deliverLater(() => this.#deliver(version, previous, next));
    }
    return true;
  }

  get #isUsed(): boolean {
    return this.#watchers.size > 0 || this.#listeners.size > 0 || this.#holds > 0;
  }

  #build(hasChangedSources: boolean) {
    this.#isBuilding = true;
    this.container.builds++;
    this.ref.end();
    const ref = new Ref(this);
    this.ref = ref;
    const before = this.#watched.splice(0);
    this.#freshness = "fresh";
    let next: Outcome<T>;
    try {
      next = { value: this.compute(ref, hasChangedSources) };
    } catch (error) {
      next = { error };
    }
    this.container.builds--;
    this.#isBuilding = false;
    this.#unwatch(before);
    this.publish(next);
    // A source changed during the build, so another one is due.
    if (this.#freshness !== "fresh" && this.#isUsed) this.container.refreshLater(this);
    this.container.settle();
  }

  /** Unsubscribes from the sources of the previous build that the current one doesn't watch. */
  #unwatch(before: readonly Watched[]) {
    const still = new Set(this.#watched.map(({ source }) => source));
    for (const { source } of before) {
      if (!still.has(source) && source.#watchers.delete(this)) source.release();
    }
  }

  #hasChangedSources() {
    return this.#watched.some((watched) => {
      watched.source.refresh();
      try {
        return watched.isChanged();
      } catch {
        return true; // The source throws now, and the rebuild will get that error.
      }
    });
  }

  #changed() {
    this.#markWatchers();
    this.container.settle();
  }

  #markWatchers() {
    for (const watcher of this.#watchers) {
      if (watcher.#freshness !== "fresh") continue;
      watcher.#freshness = "unsure";
      if (watcher.#isUsed) this.container.refreshLater(watcher);
      watcher.#markWatchers();
    }
  }

  #deliver(version: number, previous: Outcome<T> | undefined, next: Outcome<T>) {
    if ("error" in next) return this.container.onUncaughtError(next.error);
    for (const { call, since } of this.#listeners) {
      if (since >= version) continue; // This listener subscribed after the change.
      try {
        call(previous && "value" in previous ? previous.value : undefined, next.value);
      } catch (error) {
        this.container.onUncaughtError(error);
      }
    }
  }
}

function isSame<T>(builder: Builder<unknown>, a: Outcome<T>, b: Outcome<T>) {
  if ("error" in a || "error" in b) return "error" in a && "error" in b && a.error === b.error;
  try {
    return builder.isSame ? builder.isSame(a.value, b.value) : sameValue(a.value, b.value);
  } catch {
    return false; // Values that are too deep to compare count as different.
  }
}
