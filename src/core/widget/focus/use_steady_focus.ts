import { type FocusEvent, type RefObject, useLayoutEffect, useRef } from "react";

/**
 * When a change of the items takes away the row that has the focus, the row in its place gets it: a remote control would
 * be lost. Gives the list's `onFocus`.
 */
export function useSteadyFocus(list: RefObject<HTMLElement | null>, items: readonly unknown[]) {
  const focused = useRef<{ row: HTMLElement; index: number }>(null);
  const known = useRef(items);
  useLayoutEffect(() => {
    const isChange = known.current !== items; // else the user has scrolled on
    known.current = items;
    if (!focused.current) return;
    const { row, index } = focused.current;
    if (row.contains(document.activeElement)) {
      focused.current = { row, index: indexOf(row) };
      return;
    }
    focused.current = null;
    if (!isChange || row.isConnected || document.activeElement !== document.body) return;
    const next = Math.min(index, items.length - 1);
    list.current?.querySelector<HTMLElement>(`:scope > [data-index="${next}"] button`)?.focus();
  });
  return ({ target }: FocusEvent) => {
    const row = target.closest("li");
    focused.current = row && { row, index: indexOf(row) };
  };
}

const indexOf = (row: HTMLElement) => Number(row.dataset.index);
