import Box from "@mui/material/Box";
import { defaultRangeExtractor, useVirtualizer } from "@tanstack/react-virtual";
import { memo, type ReactNode, useCallback, useLayoutEffect, useRef, useState } from "react";
import { standard } from "../../theme/motion.ts";
import { useSteadyFocus } from "../focus/use_steady_focus.ts";
import { DragHandle } from "./drag_handle.tsx";
import { pullRow, type RowDrag, shiftOf } from "./row_drag.ts";

interface Props<T> {
  items: readonly T[];
  keyOf: (item: T) => string;
  /** About how high a row is, in pixels. */
  rowHeight: number;
  /** Pixels between two rows. */
  gap: number;
  /** Rows come at the end and go at the head: those in sight stay where they are. */
  isTail?: boolean;
  /** Lets the user move rows; `to` is the place in the list without the moved one. */
  onMove?: ((from: number, to: number) => void) | undefined;
  /** Rows that keep their places, at the head of the list. */
  isFixed?: (item: T) => boolean;
  /** Places the handle in the row, if the row has one. */
  children: (item: T, dragHandle: ReactNode) => ReactNode;
}

/** Draws only those of thousands of rows that are seen. The list scrolls with what it lies in. */
export function LazyList<T>({
  items,
  keyOf,
  rowHeight,
  gap,
  isTail,
  onMove,
  isFixed = noneIsFixed,
  children,
}: Props<T>) {
  const list = useRef<HTMLUListElement>(null);
  const scroller = useRef<HTMLElement>(null);
  const [top, setTop] = useState(0);
  const [drag, setDrag] = useState<RowDrag>();
  const onFocus = useSteadyFocus(list, items);
  const rows = useVirtualizer<HTMLElement, HTMLElement>({
    count: items.length,
    // With another function the places of all rows are worked out anew.
    getItemKey: useCallback((index: number) => keyOf(items[index] as T), [keyOf, items]),
    getScrollElement: () => {
      scroller.current ??= scrollerOf(list.current); // to look for it each time has the page styled at once
      return scroller.current;
    },
    estimateSize: () => rowHeight,
    gap,
    scrollMargin: top,
    anchorTo: isTail ? "end" : "start",
    overscan: isTail ? 2 : 6, // A busy tail replaces all its rows in one frame, so it draws few that are out of sight.
    rangeExtractor: (range) => [...new Set([...defaultRangeExtractor(range), ...(drag ? [drag.from] : [])])],
  });
  useLayoutEffect(() => {
    // Has the page laid out at once, which takes too long for each step of a scroll.
    if (!rows.isScrolling) setTop(distanceToTop(list.current, scroller.current));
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
  return (
    <Box
      component="ul"
      ref={list}
      onFocus={onFocus}
      sx={{ flex: "none", position: "relative", m: 0, p: 0, "& > li": row }}
      style={{ height: rows.getTotalSize() }}
    >
      {rows.getVirtualItems().map(({ index, key, start }) => {
        const item = items[index] as T;
        const shift = drag ? shiftOf(index, drag, room + gap) : 0;
        return (
          <li
            key={key}
            ref={rows.measureElement}
            data-index={index}
            aria-setsize={items.length}
            aria-posinset={index + 1}
            style={{
              transform: `translateY(${start - top + shift}px)`,
              ...(drag && (index === drag.from ? pulled : makingRoom)),
            }}
          >
            <Row {...{ item, index, children }} handleOf={isFixed(item) ? undefined : handleOf} />
          </li>
        );
      })}
    </Box>
  );
}

const noneIsFixed = () => false;

const row = { position: "absolute", insetInline: 0, top: 0, display: "grid", gridTemplateColumns: "minmax(0, 1fr)" };
const pulled = { zIndex: 1, filter: "drop-shadow(0 2px 6px rgb(0 0 0 / 0.3))" };
const makingRoom = { transition: `transform 200ms ${standard}` };

interface RowProps<T> extends Pick<Props<T>, "children"> {
  item: T;
  index: number;
  handleOf: ((index: number) => ReactNode) | undefined;
}

/** Not drawn again while the list only scrolls. */
const Row = memo(({ item, index, handleOf, children }: RowProps<unknown>) => children(item, handleOf?.(index))) as <T>(
  props: RowProps<T>,
) => ReactNode;

function scrollerOf(element: HTMLElement | null): HTMLElement | null {
  const parent = element?.parentElement ?? null;
  return parent && /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : parent && scrollerOf(parent);
}

/** Pixels from the beginning of what scrolls to the list. */
function distanceToTop(list: HTMLElement | null, scroller: HTMLElement | null): number {
  if (!list || !scroller) return 0;
  return Math.round(list.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop);
}
