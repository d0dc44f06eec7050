import Box from "@mui/material/Box";
import { defaultRangeExtractor, useVirtualizer } from "@tanstack/react-virtual";
import { memo, type ReactNode, useCallback, useLayoutEffect, useRef, useState } from "react";
import { standard } from "../../theme/motion.ts";
import { useSteadyFocus } from "../focus/use_steady_focus.ts";
import { DragHandle } from "./drag_handle.tsx";
import { pullRow, type RowDrag, shiftOf } from "./row_drag.ts";
import { useAnchor } from "./use_anchor.ts";

interface Props<T> {
  items: readonly T[];
  keyOf: (item: T) => string;
  /** About how high a row is, in pixels. */
  rowHeight: number;
  /** Pixels between two rows, and between two columns. */
  gap: number;
  /** Several make a grid that is filled row by row. It can't be a tail, and the user can't move its items. */
  columns?: number;
  /** Rows come at the end and go at the head: those in sight stay where they are. */
  isTail?: boolean;
  /** Lets the user move rows; `to` is the place in the list without the moved one. */
  onMove?: ((from: number, to: number) => void) | undefined;
  /** Rows that keep their places, at the head of the list. */
  isFixed?: (item: T) => boolean;
  /** Places the handle in the row, if the row has one. */
  children: (item: T, dragHandle: ReactNode, index: number) => ReactNode;
}

/** Draws only those of thousands of rows that are seen. The list scrolls with what it lies in. */
export function LazyList<T>({
  items,
  keyOf,
  rowHeight,
  gap,
  columns = 1,
  isTail,
  onMove,
  isFixed = noneIsFixed,
  children,
}: Props<T>) {
  const list = useRef<HTMLUListElement>(null);
  const scroller = useRef<HTMLElement>(null);
  const [top, setTop] = useState(0);
  const [drag, setDrag] = useState<RowDrag>();
  const onFocus = useSteadyFocus(list, items, !!(isTail || onMove));
  const anchor = useAnchor(list, scroller, columns);
  const isAnchored = anchor !== undefined;
  const rows = useVirtualizer<HTMLElement, HTMLElement>({
    count: Math.ceil(items.length / columns),
    indexAttribute: "data-row",
    // With another function the places of all rows are worked out anew.
    getItemKey: useCallback((row: number) => keyOf(items[row * columns] as T), [keyOf, items, columns]),
    getScrollElement: () => {
      scroller.current ??= scrollerOf(list.current); // to look for it each time has the page styled at once
      return scroller.current;
    },
    estimateSize: () => rowHeight,
    gap,
    scrollMargin: top,
    anchorTo: isTail ? "end" : "start",
    // A busy tail replaces all its rows in one frame, so it draws few that are out of sight.
    overscan: isTail ? 2 : Math.ceil(6 / columns),
    rangeExtractor: (range) =>
      isAnchored
        ? [Math.min(Math.floor(anchor / columns), range.count - 1)]
        : [...new Set([...defaultRangeExtractor(range), ...(drag ? [drag.from] : [])])],
  });
  useLayoutEffect(() => {
    // Has the page laid out at once, which takes too long for each step of a scroll.
    if (!rows.isScrolling || isAnchored) setTop(distanceToTop(list.current, scroller.current));
  });

  const handleOf = useCallback(
    (index: number) =>
      onMove && (
        <DragHandle
          index={index}
          onStep={(step) => {
            const other = items[index + step];
            if (other && !isFixed(other)) onMove(index, index + step);
          }}
          onGrab={(event) =>
            pullRow(rows, index, event, {
              firstMovable: items.findIndex((item) => !isFixed(item)),
              onPull: setDrag,
              onDrop({ from, to }) {
                setDrag(undefined);
                onMove(from, to);
              },
            })
          }
        />
      ),
    [rows, items, isFixed, onMove],
  );
  const room = (drag && rows.measurementsCache[drag.from]?.size) ?? 0;
  const drawn = rows.getVirtualItems();
  const isGrid = columns > 1;
  return (
    <Box
      component="ul"
      ref={list}
      onFocus={onFocus}
      sx={{ flex: "none", m: 0, p: 0, ...(isGrid ? grid(columns, gap) : stack) }}
      style={{ height: rows.getTotalSize(), paddingTop: isGrid && drawn[0] ? drawn[0].start - top : undefined }}
    >
      {drawn.flatMap(({ index: row, start }) =>
        items.slice(row * columns, (row + 1) * columns).map((item, column) => {
          const index = row * columns + column;
          const shift = drag ? shiftOf(index, drag, room + gap) : 0;
          return (
            <li
              key={keyOf(item)}
              ref={column === 0 ? rows.measureElement : undefined}
              data-row={row}
              data-index={index}
              aria-setsize={items.length}
              aria-posinset={index + 1}
              style={{
                transform: isGrid ? undefined : `translateY(${start - top + shift}px)`,
                ...(drag && (index === drag.from ? pulled : makingRoom)),
              }}
            >
              <Row {...{ item, index, children }} handleOf={isFixed(item) ? undefined : handleOf} />
            </li>
          );
        }),
      )}
    </Box>
  );
}

const noneIsFixed = () => false;

const cell = { display: "grid", gridTemplateColumns: "minmax(0, 1fr)" };
const stack = { position: "relative", "& > li": { ...cell, position: "absolute", insetInline: 0, top: 0 } };
/** The browser makes the cells of a row equally high, so the first one tells the row's height. */
const grid = (columns: number, gap: number) => ({
  display: "grid",
  gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
  gridAutoRows: "max-content",
  gap: `${gap}px`,
  overflowAnchor: "none", // or the page would scroll after an item that is sorted to another place
  "& > li": cell,
});
const pulled = { zIndex: 1, filter: "drop-shadow(0 2px 6px rgb(0 0 0 / 0.3))" };
const makingRoom = { transition: `transform 200ms ${standard}` };

interface RowProps<T> extends Pick<Props<T>, "children"> {
  item: T;
  index: number;
  handleOf: ((index: number) => ReactNode) | undefined;
}

/** Not drawn again while the list only scrolls. */
const Row = memo(({ item, index, handleOf, children }: RowProps<unknown>) =>
  children(item, handleOf?.(index), index),
) as <T>(props: RowProps<T>) => ReactNode;

function scrollerOf(element: HTMLElement | null): HTMLElement | null {
  const parent = element?.parentElement ?? null;
  return parent && /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : parent && scrollerOf(parent);
}

/** Pixels from the beginning of what scrolls to the list. */
function distanceToTop(list: HTMLElement | null, scroller: HTMLElement | null): number {
  if (!list || !scroller) return 0;
  return Math.round(list.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop);
}
