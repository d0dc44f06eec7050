import { type ComponentType, createElement, type ReactNode } from "react";
import { BehaviorSubject } from "rxjs";
import { provider } from "../state/provider.ts";
import { sameValue } from "../utils/same_value.ts";

/** Closes an overlay, with or without an answer from the user. */
export type Close<T> = (answer?: T) => void;

/** The container around an overlay's content, such as a dialog or a bottom sheet. */
export type OverlayFrame = ComponentType<{
  open: boolean;
  onClose: () => void;
  /** Is called when the closing animation has ended. */
  onExited: () => void;
  children: ReactNode;
}>;

/** Imports the module whose default export is an overlay's view. */
export type LoadView<T, P> = () => Promise<{ readonly default: (props: P & { close: Close<T> }) => ReactNode }>;

export interface Overlay {
  readonly id: number;
  readonly Frame: OverlayFrame;
  readonly content: ReactNode;
  readonly isOpen: boolean;
  readonly close: () => void;
}

/** An overlay counts as opening for this many milliseconds, in which a tap may be the second of a double tap. */
export const openingTime = 300;

/** Holds the dialogs and sheets above all pages, the last one on top. Showing one returns the user's answer. */
export class Overlays {
  /** The overlays that `OverlayHost` draws, including those that are still closing. */
  readonly all = new BehaviorSubject<readonly Overlay[]>([]);
  readonly #opening = new Set<{ readonly View: unknown; readonly props: object }>();
  #lastId = 0;

  /**
   * Loads a view and shows it; `signal` dismisses it. A double tap opens it once: an equal request is ignored while
   * the view is opening.
   */
  async load<T, P extends object>(
    load: LoadView<T, NoInfer<P>>,
    props: P,
    frame: Promise<OverlayFrame>,
    signal?: AbortSignal,
  ): Promise<T | undefined> {
    const [{ default: View }, Frame] = await Promise.all([load(), frame]);
    const isRepeated = [...this.#opening].some(
      (other) => other.View === View && sameValue(withoutFunctions(other.props), withoutFunctions(props)),
    );
    if (isRepeated || signal?.aborted) return undefined;
    const request = { View, props };
    this.#opening.add(request);
    const forget = () => this.#opening.delete(request);
    setTimeout(forget, openingTime);
    const answer = this.show<T>(Frame, (close) => {
      signal?.addEventListener("abort", () => close());
      return createElement(View, { ...props, close });
    });
    return answer.finally(forget);
  }

  /** Resolves with the user's answer, or with undefined if the overlay is dismissed or no `OverlayHost` is mounted. */
  show<T>(Frame: OverlayFrame, build: (close: Close<T>) => ReactNode): Promise<T | undefined> {
    if (!this.all.observed) return Promise.resolve(undefined);
    return new Promise((resolve) => {
      const id = ++this.#lastId;
      const close: Close<T> = (answer) => {
        resolve(answer);
        this.all.next(this.all.value.map((other) => (other.id === id ? { ...other, isOpen: false } : other)));
      };
      this.all.next([...this.all.value, { id, Frame, content: build(close), isOpen: true, close: () => close() }]);
    });
  }

  /** Removes an overlay after its closing animation. */
  remove(id: number): void {
    this.all.next(this.all.value.filter((other) => other.id !== id));
  }

  closeAll(): void {
    for (const { close } of this.all.value.toReversed()) close();
  }
}

/** Each request makes its functions anew, so they don't tell two requests apart. */
function withoutFunctions(value: unknown): unknown {
  if (typeof value === "function") return undefined;
  if (Array.isArray(value)) return value.map(withoutFunctions);
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, withoutFunctions(member)]));
}

export const overlaysProvider = provider(() => new Overlays());
