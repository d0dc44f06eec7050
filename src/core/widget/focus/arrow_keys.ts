import { type Direction, nearestInDirection } from "./nearest_in_direction.ts";

export const directions: Readonly<Record<string, Direction | undefined>> = {
  ArrowUp: "up",
  ArrowDown: "down",
  ArrowLeft: "left",
  ArrowRight: "right",
};

const focusable = `:is(a[href], button, input, select, textarea, [tabindex]):not(:disabled, [tabindex="-1"], [aria-disabled=true], [inert], [inert] *, [aria-hidden=true] *)`;

declare global {
  interface HTMLElementEventMap {
    /** An arrow key found nothing more in its direction; who prevents the event has moved the focus instead. */
    focusedge: CustomEvent<Direction>;
  }
}

/**
 * Lets the arrow keys of keyboards and remote controls move the focus to what lies in their direction, everywhere. What
 * uses these keys itself comes first: menus, tabs, a slider along its track, a text field until its caret stands still.
 */
export function letArrowKeysMoveFocus(): void {
  window.addEventListener("keydown", onKeyDown);
  window.addEventListener("keydown", leaveSlider, true);
}

export function focusableIn(scope: Element): HTMLElement[] {
  return [...scope.querySelectorAll<HTMLElement>(focusable)].filter((element) => element.offsetHeight > 0);
}

/** Where the focus begins: below the page's bar, or at the heart of the page, where it says so. */
export const firstOf = (places: readonly HTMLElement[]): HTMLElement | undefined =>
  places.find((place) => place.matches("[data-first-focus]")) ?? places.find((place) => !isInBar(place)) ?? places[0];

/** The direction in which rows are read. */
export const rowEndOf = (element: Element): Direction =>
  getComputedStyle(element).direction === "rtl" ? "left" : "right";

function onKeyDown(event: KeyboardEvent) {
  const direction = directions[event.key];
  if (!direction || event.defaultPrevented || event.shiftKey || event.ctrlKey || event.altKey || event.metaKey) return;
  const { activeElement } = document;
  if (isSlider(activeElement) && isHorizontal(direction)) return;
  if (isTextField(activeElement)) leaveWhenCaretStays(activeElement, direction, event.repeat);
  else if (moveFocus(direction, event.repeat) || isRadio(activeElement)) event.preventDefault();
}

/** A slider would take up and down too, and never let go of a remote control. */
function leaveSlider(event: KeyboardEvent) {
  const direction = directions[event.key];
  if (!isSlider(event.target) || !direction || isHorizontal(direction)) return;
  event.stopPropagation();
  onKeyDown(event);
}

/** A key that is held down stops at the edge of its scope. False where nothing lies in the direction. */
export function moveFocus(direction: Direction, isRepeat: boolean): boolean {
  // A disabled button that waits to get the focus back counts as having it.
  const from = document.querySelector(":focus > [data-awaits-focus]") ?? document.activeElement ?? document.body;
  if (!from.matches(focusable) && focusFirst(from)) return true; // a page or a sheet that has just opened
  if (outrunsList(from, direction)) {
    from.scrollIntoView({ block: "nearest" }); // it may as well have been sorted or scrolled out of sight
    return true;
  }
  const scope = from.closest("[data-focus-scope]") ?? document.body;
  const places = focusableIn(scope).filter((element) => element !== from);
  let next = neighbourOf(from, direction, places);
  // The main action floats over a list, and would else be reached only past its last row.
  if (!isRepeat && direction === rowEndOf(from)) next ??= places.find(isMainAction);
  next?.focus();
  return !!next || (!isRepeat && !from.dispatchEvent(edgeEvent(direction)));
}

/** A held key can be faster than a long list draws its next rows. */
function outrunsList(from: Element, direction: Direction): boolean {
  const item = from.closest("li[aria-posinset]");
  const list = item?.parentElement;
  if (!item || !list || isHorizontal(direction)) return false;
  const [lastDrawn, end] =
    direction === "up" ? [list.firstElementChild, "1"] : [list.lastElementChild, item.ariaSetSize];
  return lastDrawn?.ariaPosInSet !== end && lastDrawn?.getBoundingClientRect().top === item.getBoundingClientRect().top;
}

/** What scrolls passes behind bars and floating buttons, but comes before them. */
function neighbourOf(from: Element, direction: Direction, places: readonly HTMLElement[]): HTMLElement | undefined {
  const rectOf = (place: Element) => place.getBoundingClientRect();
  const nearestOf = (some: readonly HTMLElement[]) => nearestInDirection(rectOf(from), direction, some, rectOf);
  const isVertical = !isHorizontal(direction);
  const list = isVertical && from.closest("ul");
  const inList = list && nearestOf(places.filter((place) => list.contains(place)));
  if (inList) return inList;

  const liesOver = (place: Element) =>
    (isInBar(place) && !isInBar(from)) || (isVertical && isMainAction(place) && !isMainAction(from));
  const nearest = nearestOf(places);
  if (!nearest || !liesOver(nearest)) return nearest;
  const page = from.closest("main");
  return nearestOf(places.filter((place) => page?.contains(place) && !liesOver(place))) ?? nearest;
}

const edgeEvent = (direction: Direction) =>
  new CustomEvent("focusedge", { bubbles: true, cancelable: true, detail: direction });

function focusFirst(within: Element): boolean {
  const page = [...within.querySelectorAll("main")].find((main) => main.offsetHeight > 0); // others lie below it
  const first = firstOf(focusableIn(page ?? within));
  first?.focus();
  return !!first;
}

function leaveWhenCaretStays(field: HTMLInputElement | HTMLTextAreaElement, direction: Direction, isRepeat: boolean) {
  if (isRepeat) return; // held down to reach the end of the text, not to leave it
  if (field.selectionStart === null && isHorizontal(direction)) return; // an email address doesn't tell its caret
  const caret = () => `${field.selectionStart} ${field.selectionEnd}`;
  const before = caret();
  setTimeout(() => {
    if (document.activeElement === field && caret() === before) moveFocus(direction, isRepeat);
  });
}

const isInBar = (place: Element) => place.closest("header") !== null;
const isMainAction = (place: Element) => place.matches("[data-main-action]");
const isHorizontal = (direction: Direction) => direction === "left" || direction === "right";

const isInput = (element: unknown): element is HTMLInputElement => element instanceof HTMLInputElement;
const isSlider = (element: unknown) => isInput(element) && element.type === "range";
const isRadio = (element: unknown) => isInput(element) && element.type === "radio";
export const isTextField = (element: unknown): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLTextAreaElement || (isInput(element) && !/^(button|checkbox|radio|range)$/.test(element.type));
