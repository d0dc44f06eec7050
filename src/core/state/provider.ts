import { sameValue } from "../utils/same_value.ts";
import { AsyncElement, type AsyncSource } from "./async_element.ts";
import type { AsyncValue } from "./async_value.ts";
import type { ProviderContainer } from "./container.ts";
import { type AnyElement, Element } from "./element.ts";
import type { AsyncNotifier, Notifier } from "./notifier.ts";
import type { Ref } from "./ref.ts";

interface ProviderOptions {
  /**
   * How many milliseconds the state outlives its last watcher or listener; 0 disposes of it at once.
   * Without a delay the state lives as long as the container.
   */
  readonly disposeDelay?: number;
}

/** Builds a provider's state. One builder serves all rebuilds, until the provider is disposed. */
export interface Builder<T> {
  build(ref: Ref): T;
  /** The container sets this before the first build. */
  element?: AnyElement;
  /** Decides whether a new state counts as unchanged. By default states are compared by value. */
  isSame?(previous: unknown, next: unknown): boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: most users of a provider don't need its notifier's type
type AnyNotifier = any;

/** Identifies a piece of state and says how to build it. The state itself is held by a `ProviderContainer`. */
export class Provider<T, N = AnyNotifier> {
  readonly disposeDelay: number | undefined;
  protected readonly make: () => Builder<unknown>;
  #notifier: Provider<N> | undefined;

  constructor(make: () => Builder<unknown>, { disposeDelay }: ProviderOptions = {}) {
    this.make = make;
    this.disposeDelay = disposeDelay;
  }

  /** Provides the notifier behind the state. It changes only when the provider is disposed and created again. */
  get notifier(): Provider<N> {
    this.#notifier ??= this.derive(({ builder }) => builder as N);
    return this.#notifier;
  }

  /** Replaces this provider's builder in the container that is given the override. */
  overrideWith(make: () => Builder<unknown>): Override {
    return [this, make];
  }

  element(container: ProviderContainer, make = this.make): Element<T> {
    return new Element(container, this, make());
  }

  /** A provider derived from the same element. It has no delay of its own, so only this provider's delay counts. */
  protected derive<S>(pick: (element: Element<T>) => S): Provider<S> {
    return provider((ref) => ref.watch(this, () => pick(ref.container.element(this))), {
      disposeDelay: this.disposeDelay === undefined ? undefined : 0,
    });
  }
}

// biome-ignore lint/suspicious/noExplicitAny: stands for providers of every state
export type AnyProvider = Provider<any>;

export type Override = readonly [AnyProvider, () => Builder<unknown>];

/** A provider whose state comes from a promise or a stream. */
export class AsyncProvider<T, N = AnyNotifier> extends Provider<AsyncValue<T>, N> {
  #future: Provider<Promise<T>> | undefined;

  /** Provides a promise of the value. Its watchers are rebuilt for each new value, but not for a loading state. */
  get future(): Provider<Promise<T>> {
    this.#future ??= this.derive((element) => (element as AsyncElement<T>).future);
    return this.#future;
  }

  override element(container: ProviderContainer, make = this.make): AsyncElement<T> {
    return new AsyncElement(container, this, make());
  }
}

export const provider = <T>(build: (ref: Ref) => T, options?: ProviderOptions) =>
  new Provider<T>(() => ({ build }), options);

export const asyncProvider = <T>(build: (ref: Ref) => AsyncSource<T>, options?: ProviderOptions) =>
  new AsyncProvider<T>(() => ({ build }), options);

export const notifierProvider = <T, N extends Notifier<T>>(make: () => N & Notifier<T>, options?: ProviderOptions) =>
  new Provider<T, N>(make, options);

export const asyncNotifierProvider = <T, N extends AsyncNotifier<T>>(
  make: () => N & AsyncNotifier<T>,
  options?: ProviderOptions,
) => new AsyncProvider<T, N>(make, options);

/** Creates one provider for each key. Keys that are equal by value share a provider. */
export function family<K, P extends AnyProvider>(make: (key: K) => P): (key: K) => P {
  const members = new Map<K, P>();
  return (key) => {
    const known = members.get(key);
    if (known) return known;
    const equal = typeof key === "object" && [...members.keys()].find((other) => sameValue(other, key));
    const member = equal ? (members.get(equal) as P) : make(key);
    if (!equal) members.set(key, member);
    return member;
  };
}
