import { firstOf, focusableIn } from "./arrow_keys.ts";

/** A part of the screen that the arrow keys don't leave by themselves. It knows where in it the focus was. */
export class FocusScope {
  #element: HTMLElement | null = null;
  #last: Element | null = null;

  /** The `ref` of the element, which also needs the attribute `data-focus-scope`. */
  readonly ref = (element: HTMLElement) => {
    const remember = (event: FocusEvent) => {
      this.#last = event.target as Element;
    };
    this.#element = element;
    element.addEventListener("focusin", remember);
    return () => {
      this.#element = null;
      element.removeEventListener("focusin", remember);
    };
  };

  get hasFocus(): boolean {
    return !!this.#element?.contains(document.activeElement);
  }

  /** Goes to the current page's destination, to where the focus was, or to the first place; false without any. */
  requestFocus(): boolean {
    const places = this.#element ? focusableIn(this.#element) : [];
    const current = places.find((place) => place.getAttribute("aria-current") === "page");
    const next = current ?? places.find((place) => place === this.#last) ?? firstOf(places);
    next?.focus();
    return !!next;
  }
}
