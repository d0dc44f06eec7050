import type { Virtualizer } from "@tanstack/react-virtual";
import type { PointerEvent } from "react";

/** A row that a pointer pulls to another place. */
export interface RowDrag {
  readonly from: number;
  /** The place that it takes when it is let go. */
  readonly to: number;
  /** Pixels from its own place. */
  readonly distance: number;
}

interface Options {
  /** The rows before it keep their places. */
  readonly firstMovable: number;
  readonly onPull: (drag: RowDrag) => void;
  readonly onDrop: (drag: RowDrag) => void;
}

/** So close to an edge, the list scrolls along. */
const edge = 72;

/** Lets the pointer that has just taken hold of a row's handle pull the row. */
export function pullRow(
  rows: Virtualizer<HTMLElement, HTMLElement>,
  from: number,
  { currentTarget: handle, clientY, pointerId }: PointerEvent<HTMLElement>,
  { firstMovable, onPull, onDrop }: Options,
): void {
  const { scrollElement: scroller, measurementsCache } = rows;
  const row = measurementsCache[from];
  if (!scroller || !row) return;
  const start = clientY + scroller.scrollTop;
  let pointer = clientY;
  let drag: RowDrag = { from, to: from, distance: 0 };

  const follow = () => {
    const distance = pointer + scroller.scrollTop - start;
    const below = rows.getVirtualItemForOffset(row.start + row.size / 2 + distance);
    drag = { from, to: Math.max(firstMovable, below?.index ?? from), distance };
    onPull(drag);
  };
  const scrolling = setInterval(() => {
    const { top, bottom } = scroller.getBoundingClientRect();
    const beyond = Math.min(0, pointer - top - edge) + Math.max(0, pointer - bottom + edge);
    if (beyond === 0) return;
    scroller.scrollTop += beyond / 4;
    follow();
  }, 16);

  handle.setPointerCapture(pointerId);
  handle.onpointermove = (event) => {
    pointer = event.clientY;
    follow();
  };
  handle.onlostpointercapture = () => {
    clearInterval(scrolling);
    handle.onpointermove = null;
    onDrop(drag);
  };
}

/** How far a row is from its own place while another one needs `room`. */
export function shiftOf(index: number, { from, to, distance }: RowDrag, room: number): number {
  if (index === from) return distance;
  if (index > from && index <= to) return -room;
  return index < from && index >= to ? room : 0;
}
