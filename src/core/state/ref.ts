import { Subscription } from "rxjs";
import type { ProviderContainer } from "./container.ts";
import type { AnyElement, Listener } from "./element.ts";
import type { AnyProvider, Provider } from "./provider.ts";

/** A provider's access to other providers. Each build gets a new one, which is valid until the next build. */
export class Ref {
  readonly #element: AnyElement;
  readonly #lifetime = new Subscription();

  constructor(element: AnyElement) {
    this.#element = element;
  }

  get container(): ProviderContainer {
    return this.#element.container;
  }

  /** Becomes false when the provider is rebuilt or disposed. State that this build sets afterwards is ignored. */
  get isCurrent(): boolean {
    return !this.#lifetime.closed;
  }

  read<T>(provider: Provider<T>): T {
    return this.container.read(provider);
  }

  /** Reads the state, and rebuilds this provider when that state, or the part that `select` picks, changes. */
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

  /** The callback runs before the next build or on disposal, and at once if that has happened already. */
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

/** What functions outside of providers take: a `Ref` or the container, whichever their caller has. */
export type Reader = Pick<Ref, "read">;
