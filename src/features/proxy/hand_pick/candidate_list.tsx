import Box from "@mui/material/Box";
import { useCallback, useMemo } from "react";
import { useWatch } from "../../../core/state/react.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { ProxyTile } from "../widget/list/proxy_tile.tsx";
import type { Candidate } from "./candidate.ts";
import { drawnInfo } from "./drawn_info.ts";
import type { KeepTagsNotifier, KeepTagsState } from "./keep_tags_notifier.ts";
import { isPinged, tagTestsNotifierProvider } from "./tag_tests_notifier.ts";

interface Props {
  state: KeepTagsState;
  picker: KeepTagsNotifier;
  columns: number;
}

export function CandidateList({ state: { shown, chosen }, picker, columns }: Props) {
  const marks = useWatch(tagTestsNotifierProvider);
  const rows = useMemo(
    () =>
      Array.from({ length: Math.ceil(shown.length / columns) }, (_, row) =>
        shown.slice(row * columns, (row + 1) * columns),
      ),
    [shown, columns],
  );
  const toggle = useCallback((tag: string) => picker.toggle(tag), [picker]);
  const [first, last] = [rows[0], rows.at(-1)];
  const drawRow = useCallback(
    (row: readonly Candidate[]) => (
      <Box sx={{ display: "grid", gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`, gap: "2px" }}>
        {row.map((candidate) => {
          const { info, tag, status } = candidate;
          const isKnown = info && (info.urlTestDelay > 0 || info.sortDelay !== 0 || !info.resting);
          return (
            <Box
              key={tag}
              sx={{
                display: "grid",
                transition: "opacity 200ms",
                opacity: status === "paused" && !chosen.has(tag) ? 0.55 : 1,
              }}
            >
              <ProxyTile
                proxy={drawnInfo(candidate, !!info && isPinged(marks, info))}
                isSelected={chosen.has(tag)}
                isFirst={row === first}
                isLast={row === last}
                onSelect={toggle}
                measures={isKnown ? "tell" : "none"}
              />
            </Box>
          );
        })}
      </Box>
    ),
    [chosen, marks, columns, first, last, toggle],
  );
  return (
    <LazyList items={rows} keyOf={keyOfRow} rowHeight={72} gap={2}>
      {drawRow}
    </LazyList>
  );
}

const keyOfRow = ([first]: readonly Candidate[]) => first?.tag ?? "";
