/*
 * Shows the document as a scrolling list of rows of equal height. The data and the expanded ids
 * from `editor.state` become a flat array of rows, from which the virtualizer picks the ones to
 * draw, and `Holder` draws each. Effects then scroll to a new `target` and bring back a focus that
 * an edit took away; both rely on row indexes that match the latest rows.
 */
import Box from "@mui/material/Box";
import { defaultRangeExtractor, useVirtualizer } from "@tanstack/react-virtual";
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { useSubject } from "../../../core/widget/use_subject.ts";
import type { OpenMenu } from "./editor_menu.tsx";
import { Holder } from "./holder.tsx";
import type { JsonEditorState } from "./json_editor_state.ts";
import { idOf, pathOf, type TreeRow, visibleRows } from "./json_tree.ts";

interface Props {
  editor: JsonEditorState;
  openMenu: (menu: OpenMenu) => void;
}

/** Draws only the rows in sight, however large the document is. */
export function TreeView({ editor, openMenu }: Props) {
  const { data, expandedObjects, hitKeys, newMember, target } = useSubject(editor.state);
  const rows = useMemo(() => visibleRows(data, expandedObjects), [data, expandedObjects]);
  const scroller = useRef<HTMLDivElement>(null);
  // Index of the row that had the focus last. It isn't cleared on blur, because it is needed once
  // the focus is lost.
  const focused = useRef<number>(undefined);
  const [rowHeight] = useState(heightOfRow);
  // The focused row stays drawn outside the visible range. An edit may leave its index past the
  // end, hence the filter, and the order matters because each row's margin is counted from the row
  // before it.
  const view = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => rowHeight,
    overscan: 8,
    // What is being typed outlives a scroll.
    rangeExtractor: (range) =>
      [...new Set([...defaultRangeExtractor(range), focused.current ?? range.startIndex])]
        .filter((index) => index < rows.length)
        .sort((a, b) => a - b),
  });

  // Lets the effects read the current rows without running again whenever these change. It is
  // filled before they run, so a row added together with `target` is found.
  const latest = useRef({ rows, view });
  useLayoutEffect(() => {
    latest.current = { rows, view };
  });
  useEffect(() => {
    if (!target) return;
    const { rows, view } = latest.current;
    const key = target.path.at(-1);
    const id = idOf(target.path);
    const index = rows.findIndex((row) => row.key === key && idOf(pathOf(row)) === id);
    if (index < 0) return;
    // A hit lands three rows below the top: index 10 at a height of 30 scrolls to 210.
    if (target.isHit) scroller.current?.scrollTo({ top: (index - 3) * rowHeight, behavior: "smooth" });
    else view.scrollToIndex(index);
  }, [target, rowHeight]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: an edit can take away what had the focus
  useEffect(() => {
    const timer = setTimeout(() => {
      if (focused.current === undefined || document.activeElement !== document.body) return;
      // If row 11 was the last and is removed, 11 rows are left and the focus goes to row 10.
      const index = Math.min(focused.current, latest.current.rows.length - 1);
      scroller.current?.querySelector<HTMLElement>(`[data-index="${index}"] button:not(:disabled)`)?.focus();
    }); // until then the focus may be on its way to somewhere else
    return () => clearTimeout(timer);
  }, [data]);

  const widest = useWidest();
  // Rows lie in normal flow, each with a margin that fills the gap to the one before: if row 2
  // ends at 90 and the next one drawn starts at 1200, its margin is 1110.
  const items = view.getVirtualItems();
  return (
    <Box ref={scroller} sx={tree}>
      <Box
        component="ul"
        ref={widest.ref}
        style={{ height: view.getTotalSize(), minWidth: `max(100%, ${widest.width}px)` }}
        onFocus={({ target }) => {
          focused.current = Number(target.closest<HTMLElement>("[data-index]")?.dataset.index);
        }}
      >
        {items.map(({ index, start }, place) => {
          const row = rows[index] as TreeRow;
          // A new member is keyed by its `row` name, which a rename keeps, so React doesn't mount
          // the row again and lose a field in use.
          const id = idOf(pathOf(row));
          return (
            <li
              key={id === newMember?.id ? newMember.row : id}
              data-index={index}
              aria-setsize={rows.length}
              aria-posinset={index + 1}
              style={{ height: rowHeight, marginTop: start - (items[place - 1]?.end ?? 0) }}
            >
              <Holder
                row={row}
                editor={editor}
                isHit={hitKeys.has(String(row.key))}
                isNew={id === newMember?.id && !newMember.isNamed}
                openMenu={openMenu}
              />
            </li>
          );
        })}
      </Box>
    </Box>
  );
}

/** As low as the text allows, but high enough for a finger. */
function heightOfRow() {
  // This gives 30px at a text size of 16px and 37.5px at 20px; a coarse pointer raises both to
  // 48px.
  const textSize = Number.parseFloat(getComputedStyle(document.documentElement).fontSize);
  return Math.max((30 * textSize) / 16, matchMedia("(pointer: coarse)").matches ? 48 : 0);
}

/** Keeps the width of the widest row seen: the view would jump sideways when that row is scrolled away. */
function useWidest() {
  const [width, setWidth] = useState(0);
  const [ref] = useState(() => (list: HTMLElement) => {
    const observer = new ResizeObserver(() => {
      // A list that just fills the view isn't recorded, or that width would stay as a minimum when
      // the view gets narrower.
      if (list.offsetWidth > (list.parentElement?.clientWidth ?? 0)) setWidth(list.offsetWidth);
    });
    observer.observe(list);
    return () => observer.disconnect();
  });
  return { width, ref };
}

/**
 * `flow-root` keeps the first row's margin inside the list, and `max-content` lets the list grow
 * with its widest drawn row.
 */
const tree = {
  flex: "1 1 0",
  minHeight: 0,
  overflow: "auto",
  overscrollBehavior: "none",
  fontFamily: "monospace",
  fontSize: "1rem",
  whiteSpace: "nowrap",
  "& ul": { display: "flow-root", boxSizing: "border-box", width: "max-content", m: 0, p: 0 },
  "& li": { display: "flex", alignItems: "center", paddingInlineEnd: "16px" },
  // The gap between two rows keeps the arrow keys in theirs.
  "& .MuiButtonBase-root": { height: "calc(100% - 2px)", font: "inherit", whiteSpace: "inherit", borderRadius: 1 },
  "& .menu": { width: 44, color: "onSurfaceVariant" },
  "& .arrow": { width: 30 },
  "& .noArrow": { width: 20 },
  "& .label": { height: "100%", display: "flex", alignItems: "center", gap: "5px" },
  "& .index": { px: "4px" },
  "& .colon": { mx: "5px" },
  "& .cell": { minWidth: 24, px: "4px", justifyContent: "start" },
  "& .cell.blank": { minWidth: "10em", bgcolor: "action.disabledBackground", height: "1.5em" },
  "& .field": {
    boxSizing: "border-box",
    height: "1.6em",
    maxWidth: "60cqw", // a wider one would push its name out of sight
    p: "0 3px",
    lineHeight: 1.5,
    whiteSpace: "pre",
    overflow: "hidden",
    resize: "none",
    border: "1px solid",
    borderRadius: 1,
    outline: "none",
    bgcolor: "transparent",
    color: "inherit",
    font: "inherit",
  },
  "& .choice": { px: "4px" },
  "& .hint": { color: "onSurfaceVariant" },
  "& .hit": { bgcolor: "errorContainer", color: "onErrorContainer" },
  "& .tick": { display: "flex", alignItems: "center" },
  "& .MuiCheckbox-root": { p: "4px", "&::before": { inset: 0 } },
};
