import type { ComponentType, ReactNode } from "react";
import { BehaviorSubject } from "rxjs";
import { provider } from "../state/provider.ts";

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

export interface Overlay {
  readonly id: number;
  readonly Frame: OverlayFrame;
  readonly content: ReactNode;
  readonly isOpen: boolean;
  readonly close: () => void;
}

/** Dialogs and sheets above all pages, the last one on top. Whoever shows one gets the user's answer. */
export class Overlays {
  /** `OverlayHost` draws them. */
  readonly all = new BehaviorSubject<readonly Overlay[]>([]);
  #lastId = 0;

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
