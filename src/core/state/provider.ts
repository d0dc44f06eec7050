import { sameValue } from "../utils/same_value.ts";
import { AsyncElement, type AsyncSource } from "./async_element.ts";
import type { AsyncValue } from "./async_value.ts";
import type { ProviderContainer } from "./container.ts";
import { type AnyElement, Element } from "./element.ts";
import type { AsyncNotifier, Notifier } from "./notifier.ts";
import type { Ref } from "./ref.ts";

interface ProviderOptions {
  /**
   * How long it outlives its last watcher and listener, in milliseconds; 0 drops it at once.
   * Left out, it lives as long as the container.
   */
  readonly disposeDelay?: number;
}

/** Makes the state, again and again; lives from the provider's first build until it goes. */
export interface Builder<T> {
  build(ref: Ref): T;
  /** Set before the first build. */
  element?: AnyElement;
  /** Whether a new state is no news; by value when left out. */
  isSame?(previous: unknown, next: unknown): boolean;
}

// biome-ignore lint/suspicious/noExplicitAny: most who take a provider don't care for its notifier
type AnyNotifier = any;

/** Names a piece of state and knows how to make it; the state itself lies in a `ProviderContainer`. */
export class Provider<T, N = AnyNotifier> {
  readonly disposeDelay: number | undefined;
  protected readonly make: () => Builder<unknown>;
  #notifier: Provider<N> | undefined;

  constructor(make: () => Builder<unknown>, { disposeDelay }: ProviderOptions = {}) {
    this.make = make;
    this.disposeDelay = disposeDelay;
  }

  /** The notifier behind the state: another one only after the provider was dropped and made again. */
  get notifier(): Provider<N> {
    this.#notifier ??= this.companion(({ builder }) => builder as N);
    return this.#notifier;
  }

  /** For the container of a test. */
  overrideWith(make: () => Builder<unknown>): Override {
    return [this, make];
  }

  element(container: ProviderContainer, make = this.make): Element<T> {
    return new Element(container, this, make());
  }

  /** Another view of the same element. It goes at once when nobody uses it, and then this one's delay begins. */
  protected companion<S>(pick: (element: Element<T>) => S): Provider<S> {
    return provider((ref) => ref.watch(this, () => pick(ref.container.element(this))), {
      disposeDelay: this.disposeDelay === undefined ? undefined : 0,
    });
  }
}

// biome-ignore lint/suspicious/noExplicitAny: stands for providers of every state
export type AnyProvider = Provider<any>;

export type Override = readonly [AnyProvider, () => Builder<unknown>];

/** State that arrives with a promise or a stream. */
export class AsyncProvider<T, N = AnyNotifier> extends Provider<AsyncValue<T>, N> {
  #future: Provider<Promise<T>> | undefined;

  /** A promise of the value; who watches it is built again when there is another value, not while it loads. */
  get future(): Provider<Promise<T>> {
    this.#future ??= this.companion((element) => (element as AsyncElement<T>).future);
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

/** One provider for each key; keys that are equal by value name the same one. */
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
