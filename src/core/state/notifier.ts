import type { AsyncElement, AsyncSource } from "./async_element.ts";
import type { AsyncValue } from "./async_value.ts";
import type { Element } from "./element.ts";
import type { Builder } from "./provider.ts";
import type { Ref } from "./ref.ts";

abstract class BaseNotifier<T> {
  /** The container sets this before the first build. */
  element!: Element<T>;

  protected get ref(): Ref {
    return this.element.ref;
  }

  get state(): T {
    return this.element.state;
  }

  protected set state(next: T) {
    this.element.set(next);
  }
}

/** One piece of state and its operations. */
export abstract class Notifier<T> extends BaseNotifier<T> implements Builder<T> {
  abstract build(): T;
}

/** A notifier whose state comes from a promise or a stream. */
export abstract class AsyncNotifier<T> extends BaseNotifier<AsyncValue<T>> implements Builder<AsyncSource<T>> {
  abstract build(): AsyncSource<T>;

  /** Resolves with the current value, or with the next one while loading. */
  get future(): Promise<T> {
    return (this.element as AsyncElement<T>).future;
  }
}
