import type { AnyElement, Element } from "./element.ts";
import type { AnyProvider, Builder, Override, Provider } from "./provider.ts";

export interface ContainerOptions {
  readonly overrides?: readonly Override[];
  /** Receives the errors that listeners throw. It must not throw itself. */
  readonly onUncaughtError?: (error: unknown) => void;
}

/** Holds the state of every provider. A provider is built when it is first read. */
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

  /** Returns the current state. An unused provider stays for at least `keepAliveMs`, so a listener can follow. */
  read<T>(provider: Provider<T>, keepAliveMs = 0): T {
    const element = this.element(provider);
    element.refresh();
    element.release(keepAliveMs);
    return element.state;
  }

  /** Calls the listener with the previous and the next state on every change. Returns a function that unsubscribes. */
  listen<T>(provider: Provider<T>, listener: (previous: T | undefined, next: T) => void): () => void {
    return this.element(provider).listen(listener);
  }

  /** Rebuilds the provider: at once when it is in use, or else when it is next read. */
  invalidate(provider: AnyProvider): void {
    this.#elements.get(provider)?.invalidate();
  }

  /** Runs the `onDispose` callbacks of all providers. Their last states can still be read. */
  dispose(): void {
    for (const element of this.#elements.values()) element.dispose();
  }

  // The members below are internal: only elements use them.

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

  /** Refreshes all outdated providers first and then notifies listeners, repeating both until nothing changes. */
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
