import type { AnyElement, Element } from "./element.ts";
import type { AnyProvider, Builder, Override, Provider } from "./provider.ts";

export interface ContainerOptions {
  readonly overrides?: readonly Override[];
  /** Gets what a listener throws; must not throw itself. */
  readonly onUncaughtError?: (error: unknown) => void;
}

/** Holds the state of every provider, each made when first asked for. */
export class ProviderContainer {
  readonly onUncaughtError: (error: unknown) => void;
  readonly #overrides: ReadonlyMap<AnyProvider, () => Builder<unknown>>;
  readonly #elements = new Map<AnyProvider, AnyElement>();
  #toRefresh: AnyElement[] = [];
  #toDeliver: (() => void)[] = [];
  #isSettling = false;

  constructor({ overrides = [], onUncaughtError = throwLater }: ContainerOptions = {}) {
    this.#overrides = new Map(overrides);
    this.onUncaughtError = onUncaughtError;
  }

  /** With `linger`, a provider that nobody uses yet waits at least that many milliseconds for someone to listen. */
  read<T>(provider: Provider<T>, linger = 0): T {
    const element = this.element(provider);
    element.refresh();
    element.release(linger);
    return element.state;
  }

  /** Calls back on every change from now on, with the state before and after. Returns what ends it. */
  listen<T>(provider: Provider<T>, listener: (previous: T | undefined, next: T) => void): () => void {
    return this.element(provider).listen(listener);
  }

  /** Has the provider built again: at once when it is in use, else when next asked for. */
  invalidate(provider: AnyProvider): void {
    this.#elements.get(provider)?.invalidate();
  }

  /** Ends all that the providers began; their last states stay. */
  dispose(): void {
    for (const element of this.#elements.values()) element.dispose();
  }

  // What follows is for the elements alone.

  /** How many providers are being built at this moment. */
  builds = 0;

  element<T>(provider: Provider<T>): Element<T> {
    let element = this.#elements.get(provider);
    if (!element) {
      element = provider.element(this, this.#overrides.get(provider));
      this.#elements.set(provider, element);
    }
    return element;
  }

  forget(element: AnyElement): void {
    this.#elements.delete(element.provider);
  }

  refreshLater(element: AnyElement): void {
    this.#toRefresh.push(element);
  }

  deliverLater(event: () => void): void {
    this.#toDeliver.push(event);
  }

  /** Brings all up to date before anybody hears of it, and goes on until nothing changes any more. */
  settle(): void {
    if (this.#isSettling || this.builds > 0) return;
    this.#isSettling = true;
    while (this.#toRefresh.length > 0 || this.#toDeliver.length > 0) {
      const elements = this.#toRefresh;
      this.#toRefresh = [];
      for (const element of elements) element.refreshIfUsed();
      if (this.#toRefresh.length > 0) continue;
      const events = this.#toDeliver;
      this.#toDeliver = [];
      for (const deliver of events) deliver();
    }
    this.#isSettling = false;
  }
}

function throwLater(error: unknown) {
  queueMicrotask(() => {
    throw error;
  });
}
