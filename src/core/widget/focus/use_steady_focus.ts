import { type FocusEvent, type RefObject, useLayoutEffect, useRef } from "react";

/**
 * When a change of the items takes the row that has the focus away or out of sight, the row in its place gets it: a remote
 * control would be lost. A list that `followsRows` scrolls after a moved row by itself. Gives the list's `onFocus`.
 */
export function useSteadyFocus(list: RefObject<HTMLElement | null>, items: readonly unknown[], followsRows: boolean) {
  const focused = useRef<{ row: HTMLElement; index: number }>(null);
  const known = useRef(items);
  useLayoutEffect(() => {
    const isChange = known.current !== items; // else the user has scrolled on
    known.current = items;
    if (!focused.current) return;
    const { row, index } = focused.current;
    const inPlace = () => list.current?.querySelector(`:scope > [data-index="${Math.min(index, items.length - 1)}"]`);
    if (row.contains(document.activeElement)) {
      focused.current = { row, index: indexOf(row) };
      const isLost = !followsRows && indexOf(row) !== index && row.querySelector(":focus-visible") && !isSeen(row);
      if (isLost && isSeen(inPlace())) inPlace()?.querySelector("button")?.focus();
      return;
    }
    focused.current = null;
    if (!isChange || row.isConnected || document.activeElement !== document.body) return;
    inPlace()?.querySelector("button")?.focus();
  });
  return ({ target }: FocusEvent) => {
    const row = target.closest("li");
    focused.current = row && { row, index: indexOf(row) };
  };
}

const indexOf = (row: HTMLElement) => Number(row.dataset.index);

/** Neither scrolled away nor behind a bar. */
function isSeen(row: Element | null | undefined): boolean {
  if (!row) return false;
  const { x, y, width, height } = row.getBoundingClientRect();
  return row.contains(document.elementFromPoint(x + width / 2, y + height / 2));
}
