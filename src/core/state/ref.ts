import { Subscription } from "rxjs";
import type { ProviderContainer } from "./container.ts";
import type { AnyElement, Listener } from "./element.ts";
import type { AnyProvider, Provider } from "./provider.ts";

/** What a provider reaches while it is built, and from then on until its next build. */
export class Ref {
  readonly #element: AnyElement;
  readonly #lifetime = new Subscription();

  constructor(element: AnyElement) {
    this.#element = element;
  }

  get container(): ProviderContainer {
    return this.#element.container;
  }

  /** False once this build is over: what it still delivers is dropped. */
  get isCurrent(): boolean {
    return !this.#lifetime.closed;
  }

  read<T>(provider: Provider<T>): T {
    return this.container.read(provider);
  }

  /** Reads, and has this provider built again when the state, or the part of it that `select` picks, has changed. */
  watch<T>(provider: Provider<T>): T;
  watch<T, S>(provider: Provider<T>, select: (state: T) => S): S;
  watch<T>(provider: Provider<T>, select?: (state: T) => unknown): unknown {
    const source = this.container.element(provider);
    if (this.isCurrent) return this.#element.watch(source, select);
    return select ? select(source.state) : source.state;
  }

  listen<T>(provider: Provider<T>, listener: Listener<T>): void {
    if (this.isCurrent) this.onDispose(this.container.listen(provider, listener));
  }

  invalidate(provider: AnyProvider): void {
    this.container.invalidate(provider);
  }

  /** Runs before the next build and when the provider goes; at once when that is already past. */
  onDispose(callback: () => void): void {
    this.#lifetime.add(callback);
  }

  end(): void {
    try {
      this.#lifetime.unsubscribe();
    } catch (error) {
      this.container.onUncaughtError(error);
    }
  }
}
