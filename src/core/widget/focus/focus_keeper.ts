import { focusableIn, isTextField } from "./arrow_keys.ts";

/** Where a focused element lies. It is noted beforehand, since a removed element can't tell. */
interface Position {
  readonly element: HTMLElement;
  /** The page or dialog, which the focus must not leave. */
  readonly scope: Element;
  /** From the element's parent up to the scope, each with the index of the child that leads to the element. */
  readonly ancestors: readonly { readonly parent: HTMLElement; readonly index: number }[];
  /** In a dialog or menu, the position from which it was opened. */
  readonly opener: Position | undefined;
}

const modal = ".MuiModal-root";
const changes = { childList: true, attributeFilter: ["disabled", "inert"] };

/**
 * A browser drops the focus when its element is removed or disabled, and a remote control or screen reader has to begin
 * at the top again. Here it passes to what took the element's place. While there is nothing, or the element is only
 * disabled, the closest ancestor holds the focus and hands it on as soon as it can.
 */
export class FocusKeeper {
  readonly #observer = new MutationObserver(() => this.#restore());
  #position: Position | undefined;
  #holder: HTMLElement | undefined;
  #undoHold: (() => void) | undefined;

  start(): void {
    window.addEventListener("focusin", ({ target }) => {
      if (target instanceof HTMLElement && target !== this.#holder) this.#track(positionOf(target, this.#position));
    });
    // Who points elsewhere or scrolls the element away doesn't miss its focus.
    window.addEventListener("pointerdown", ({ target }) => {
      if (!this.#position?.element.contains(target as Node)) this.#track(undefined);
    });
    const onScroll = () => {
      const focused = this.#holder ?? this.#position?.element;
      if (focused && !isInSight(focused)) this.#track(undefined);
    };
    window.addEventListener("scroll", onScroll, true); // before a long list takes the row away
  }

  /** Only the element's ancestors are observed: the whole page changes far too often. */
  #track(position: Position | undefined) {
    this.#release();
    this.#observer.disconnect();
    this.#position = position;
    for (let node = position?.element ?? null; node; node = node.parentElement) this.#observer.observe(node, changes);
  }

  #restore() {
    let position = this.#position;
    const { activeElement, body } = document;
    const isDropping = activeElement === position?.element && !isUsable(activeElement);
    if (!isDropping && activeElement !== body && activeElement !== this.#holder) return;
    while (position && !isPresent(position.scope)) position = position.opener;
    if (!position) return;
    const { element, ancestors } = position;
    if (isUsable(element)) return element.focus({ preventScroll: true });
    const closest = ancestors.find(({ parent }) => isPresent(parent) && parent.offsetHeight > 0);
    if (!closest) return;
    // A disabled button's neighbour gets no focus: a second press, meant for "Save", would hit "Cancel".
    const successor = isPresent(element) ? undefined : successorIn(closest.parent, closest.index);
    if (successor) handOver(successor);
    else if (closest.parent !== this.#holder) this.#hold(closest.parent, position);
  }

  #hold(holder: HTMLElement, position: Position) {
    this.#track(position);
    this.#observer.observe(holder, { ...changes, subtree: true });
    const needsTabIndex = !holder.hasAttribute("tabindex");
    if (needsTabIndex) holder.tabIndex = -1;
    holder.toggleAttribute("data-holds-focus", true);
    position.element.toggleAttribute("data-awaits-focus", true);
    this.#holder = holder;
    this.#undoHold = () => {
      if (needsTabIndex) holder.removeAttribute("tabindex");
      holder.removeAttribute("data-holds-focus");
      position.element.removeAttribute("data-awaits-focus");
    };
    holder.focus({ preventScroll: true });
  }

  #release() {
    this.#undoHold?.();
    this.#holder = this.#undoHold = undefined;
  }
}

function positionOf(element: HTMLElement, previous: Position | undefined): Position {
  const scope = element.closest(`[data-focus-scope], ${modal}`) ?? document.body;
  const ancestors = [];
  for (let child = element; child !== scope && child.parentElement; child = child.parentElement) {
    ancestors.push({ parent: child.parentElement, index: [...child.parentElement.children].indexOf(child) });
  }
  return { element, scope, ancestors, opener: openerOf(element.closest(modal), previous) };
}

function openerOf(dialog: Element | null, previous: Position | undefined): Position | undefined {
  if (!dialog) return undefined;
  for (let position = previous; position; position = position.opener) {
    if (dialog.contains(position.scope)) return position.opener;
  }
  return previous;
}

/** The first control from that child on, or else the last before it. A text field would bring up the keyboard. */
function successorIn(parent: HTMLElement, index: number): HTMLElement | undefined {
  const controls = focusableIn(parent).filter((control) => !isTextField(control));
  const following = [...parent.children].slice(index);
  return controls.find((control) => following.some((child) => child.contains(control))) ?? controls.at(-1);
}

/** The page scrolls to it only for those who see the focus: it must not move under a finger. */
function handOver(successor: HTMLElement) {
  successor.focus({ preventScroll: true });
  if (successor.matches(":focus-visible")) successor.scrollIntoView({ block: "nearest" });
}

function isInSight(element: Element): boolean {
  const { top, bottom } = element.getBoundingClientRect();
  return bottom >= 0 && top <= window.innerHeight;
}

const isPresent = (element: Element) => element.isConnected && !element.closest("[inert]");
const isUsable = (element: Element) => isPresent(element) && !element.matches(":disabled");
