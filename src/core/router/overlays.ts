import { type ComponentType, createElement, type ReactNode } from "react";
import { BehaviorSubject } from "rxjs";
import { provider } from "../state/provider.ts";
import { sameValue } from "../utils/same_value.ts";

/** Ends an overlay with the user's answer, or without one. */
export type Close<T> = (answer?: T) => void;

/** What an overlay's content lies on: a dialog, a bottom sheet. */
export type OverlayFrame = ComponentType<{
  open: boolean;
  onClose: () => void;
  /** Called when the closed overlay is out of sight. */
  onExited: () => void;
  children: ReactNode;
}>;

/** The file of an overlay's content, whose default export is the view. */
export type LoadView<T, P> = () => Promise<{ readonly default: (props: P & { close: Close<T> }) => ReactNode }>;

export interface Overlay {
  readonly id: number;
  readonly Frame: OverlayFrame;
  readonly content: ReactNode;
  readonly isOpen: boolean;
  readonly close: () => void;
}

/** For so many milliseconds an overlay is still opening, and a tap may be the second one of a double tap. */
export const openingTime = 300;

/** Dialogs and sheets above all pages, the last one on top. Whoever shows one gets the user's answer. */
export class Overlays {
  /** `OverlayHost` draws them. */
  readonly all = new BehaviorSubject<readonly Overlay[]>([]);
  readonly #opening = new Set<readonly unknown[]>();
  #lastId = 0;

  /** Shows a view that is loaded when first needed. Who asks for the same again while it opens has tapped twice. */
  async load<T, P extends object>(
    load: LoadView<T, NoInfer<P>>,
    props: P,
    frame: Promise<OverlayFrame>,
  ): Promise<T | undefined> {
    const [{ default: View }, Frame] = await Promise.all([load(), frame]);
    const view = [View, ...Object.entries(props).filter(([, value]) => typeof value !== "function")];
    if ([...this.#opening].some((other) => sameValue(other, view))) return undefined;
    this.#opening.add(view);
    const forget = () => this.#opening.delete(view);
    setTimeout(forget, openingTime);
    return this.show<T>(Frame, (close) => createElement(View, { ...props, close })).finally(forget);
  }

  /** No answer when the user dismisses it, or when the app has no page yet to show it on. */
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

  /** Forgets one that has left the screen. */
  remove(id: number): void {
    this.all.next(this.all.value.filter((other) => other.id !== id));
  }

  closeAll(): void {
    for (const { close } of this.all.value.toReversed()) close();
  }
}

export const overlaysProvider = provider(() => new Overlays());
