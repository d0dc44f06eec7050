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
 * A change first marks all that may depend on it; then each marked element looks whether anything that it watches is
 * really different, sources first, and only then builds itself again. So it builds once for a change that reaches it
 * on several ways, and nobody reads a half-updated state.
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
  #isGone = false;
  readonly #watched: Watched[] = [];
  readonly #watchers = new Set<AnyElement>();
  readonly #listeners = new Set<{ readonly call: Listener<T>; readonly since: number }>();
  #holds = 0;
  #countdown: ReturnType<typeof setTimeout> | undefined;
  #goesAt = 0;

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

  /** A new state that did not come from a build; `ref` tells on whose behalf. */
  set(value: T, ref = this.ref): void {
    if (!ref.isCurrent) return;
    if (this.publish({ value }) && !this.#isBuilding) this.#changed();
  }

  refresh(): void {
    if (this.#freshness === "fresh" || this.#isBuilding || this.#isGone) return;
    const hasNews = this.#hasNews();
    if (this.#freshness === "unsure" && !hasNews) this.#freshness = "fresh";
    else this.#build(hasNews);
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
    const own = { call: listener, since: this.version };
    this.#listeners.add(own);
    this.#goesAt = 0;
    return () => {
      if (this.#listeners.delete(own)) this.release();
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

  /** Starts the countdown of a provider that nobody uses any more. */
  release(atLeast = 0): void {
    const delay = this.provider.disposeDelay;
    if (this.#isUsed || delay === undefined || this.#isGone) return;
    const wait = Math.max(delay, atLeast);
    const goesAt = performance.now() + wait;
    if (goesAt < this.#goesAt) return; // it waits for a view that was drawn and will listen soon
    this.#goesAt = goesAt;
    clearTimeout(this.#countdown);
    const drop = () => {
      if (this.#isUsed || goesAt !== this.#goesAt) return;
      this.container.forget(this);
      this.dispose();
    };
    // Not before the present task is done: a view that moves or a provider that is built again comes right back.
    if (wait === 0) Promise.resolve().then(drop);
    else this.#countdown = setTimeout(drop, wait);
  }

  dispose(): void {
    if (this.#isGone) return;
    this.#isGone = true;
    clearTimeout(this.#countdown);
    this.ref.end();
    this.#unwatch(this.#watched.splice(0));
  }

  /** Gives the state of a new build. Without news from what it watched, it was only asked to look again. */
  protected compute(ref: Ref, _hasNews: boolean): T {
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

  #build(hasNews: boolean) {
    this.#isBuilding = true;
    this.container.builds++;
    this.ref.end();
    const ref = new Ref(this);
    this.ref = ref;
    const before = this.#watched.splice(0);
    this.#freshness = "fresh";
    let next: Outcome<T>;
    try {
      next = { value: this.compute(ref, hasNews) };
    } catch (error) {
      next = { error };
    }
    this.container.builds--;
    this.#isBuilding = false;
    this.#unwatch(before);
    this.publish(next);
    // What it watches changed while it was built.
    if (this.#freshness !== "fresh" && this.#isUsed) this.container.refreshLater(this);
    this.container.settle();
  }

  /** Leaves the sources of a former build, but for those that the present one watches too. */
  #unwatch(before: readonly Watched[]) {
    const still = new Set(this.#watched.map(({ source }) => source));
    for (const { source } of before) {
      if (!still.has(source) && source.#watchers.delete(this)) source.release();
    }
  }

  #hasNews() {
    return this.#watched.some((watched) => {
      watched.source.refresh();
      try {
        return watched.isChanged();
      } catch {
        return true; // the source is in error now: the build meets it again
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
      if (since >= version) continue; // it has seen this state already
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
    return false; // too deep to compare, for instance
  }
}
