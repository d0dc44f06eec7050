import Box from "@mui/material/Box";
import { type ReactNode, useCallback } from "react";
import { useWatch } from "../../../core/state/react.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { ProxyTile } from "../widget/list/proxy_tile.tsx";
import { tileCorners } from "../widget/list/tile_corners.ts";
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
  const toggle = useCallback((tag: string) => picker.toggle(tag), [picker]);
  const count = shown.length;
  const tileOf = useCallback(
    (candidate: Candidate, _handle: ReactNode, index: number) => {
      const { info, tag, status } = candidate;
      const isKnown = info && (info.urlTestDelay > 0 || info.sortDelay !== 0 || !info.resting);
      return (
        <Box
          sx={{
            display: "grid",
            gridTemplateColumns: "minmax(0, 1fr)",
            transition: "opacity 200ms",
            opacity: status === "paused" && !chosen.has(tag) ? 0.55 : 1,
          }}
        >
          <ProxyTile
            proxy={drawnInfo(candidate, !!info && isPinged(marks, info))}
            isSelected={chosen.has(tag)}
            corners={tileCorners(index, count, columns)}
            onSelect={toggle}
            measures={isKnown ? "tell" : "none"}
          />
        </Box>
      );
    },
    [chosen, marks, count, columns, toggle],
  );
  return (
    <LazyList items={shown} keyOf={tagOf} rowHeight={72} gap={2} columns={columns}>
      {tileOf}
    </LazyList>
  );
}

const tagOf = ({ tag }: Candidate) => tag;
