import { type FocusEvent, useLayoutEffect, useRef } from "react";

/**
 * When the row that has the focus goes, the one that takes its place gets it: a remote control would be lost. Gives what
 * the element around the list needs.
 */
export function useSteadyFocus() {
  const list = useRef<HTMLDivElement>(null);
  const focused = useRef<{ row: Element; place: number }>(null);
  useLayoutEffect(() => {
    if (!focused.current) return;
    const { row, place } = focused.current;
    const { activeElement } = document;
    if (row.isConnected) {
      focused.current = row.contains(activeElement) ? { row, place: placeOf(row) } : null;
    } else if (activeElement === document.body) {
      const rows = [...(list.current?.querySelectorAll("li") ?? [])].filter((other) => placeOf(other) <= place);
      const next = rows.sort((a, b) => placeOf(b) - placeOf(a))[0];
      next?.querySelector("button")?.focus();
    }
  });
  const onFocus = ({ target }: FocusEvent) => {
    const row = target.closest("li");
    focused.current = row && { row, place: placeOf(row) };
  };
  return { ref: list, onFocus };
}

const placeOf = (row: Element) => Number(row.ariaPosInSet);
