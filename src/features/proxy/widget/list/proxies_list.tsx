import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { type ReactNode, useCallback, useDeferredValue } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { Preferences } from "../../../../core/preferences/preferences.ts";
import { usePreference } from "../../../../core/preferences/use_preference.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { LazyList } from "../../../../core/widget/lists/lazy_list.tsx";
import { usePageColumns } from "../../../../core/widget/lists/use_page_columns.ts";
import type { OutboundGroup, OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { serviceRunningProvider } from "../../../connection/notifier/service_running.ts";
import { KeepTopFooter } from "../../keep_top/keep_top_footer.tsx";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";
import { GroupSwitcher } from "./group_switcher.tsx";
import { ProxyTile } from "./proxy_tile.tsx";
import { RestingProxiesHeader } from "./resting_proxies_header.tsx";
import { tileCorners } from "./tile_corners.ts";

/** The outbounds of the shown group, those that sleep after the others. */
export function ProxiesList() {
  const { connection, pages } = useTranslations();
  const app = useContainer();
  const { value: group, kind } = useWatch(proxiesOverviewNotifierProvider);
  const isRunning = useWatch(serviceRunningProvider);
  // All at once would block a slow phone: the rows get their places first, and are then drawn in the background.
  const isDrawn = useDeferredValue(!!group, false);
  const { loadFailed, empty, connectToSeeProxies } = pages.proxies;
  const note = group ? !isDrawn && "loading" : kind;
  return (
    <>
      {group && <Group group={group} isDrawn={isDrawn} />}
      {note && (
        <Box sx={{ display: "grid", justifyItems: "center", gap: 1.5, m: "auto", p: 3, textAlign: "center" }}>
          {note === "loading" && <CircularProgress />}
          {note === "error" && (
            <>
              <Typography>{loadFailed}</Typography>
              <Button onClick={() => app.invalidate(proxiesOverviewNotifierProvider)}>{connection.tapToRetry}</Button>
            </>
          )}
          {note === "data" && <Typography color="textSecondary">{isRunning ? empty : connectToSeeProxies}</Typography>}
        </Box>
      )}
    </>
  );
}

function Group({ group, isDrawn }: { group: OutboundGroup; isDrawn: boolean }) {
  const [isAsleepShown, showAsleep] = usePreference(Preferences.showSleepingProxies);
  const asleep = group.items.filter(({ resting }) => resting);
  const [columns, onPage] = usePageColumns(420);
  const tiles = { group, columns, isDrawn };
  return (
    <Box ref={onPage} sx={{ display: "flex", flexDirection: "column" }} style={isDrawn ? undefined : folded}>
      <GroupSwitcher shown={group} />
      <Box sx={{ display: "flex", flexDirection: group.keepTopPicking ? "column-reverse" : "column" }}>
        <Tiles {...tiles} proxies={group.items.filter(({ resting }) => !resting)} />
        {isDrawn && <KeepTopFooter group={group} />}
      </Box>
      {isDrawn && asleep.length > 0 && (
        <RestingProxiesHeader
          count={asleep.length}
          isOpen={isAsleepShown}
          onToggle={() => showAsleep(!isAsleepShown)}
        />
      )}
      {isAsleepShown && <Tiles {...tiles} proxies={asleep} />}
    </Box>
  );
}

/** Leaves nothing to scroll: each step of a scroll would make the drawing in the background begin anew. */
const folded = { height: 0, overflow: "clip" };

interface TilesProps {
  group: OutboundGroup;
  proxies: readonly OutboundInfo[];
  columns: number;
  isDrawn: boolean;
}

function Tiles({ group, proxies, columns, isDrawn }: TilesProps) {
  const overview = useWatch(proxiesOverviewNotifierProvider.notifier);
  const { tag: groupTag, selected, keepTopPicking } = group;
  const select = useCallback((tag: string) => overview.changeProxy(groupTag, tag), [overview, groupTag]);
  const count = proxies.length;
  const tileOf = useCallback(
    (proxy: OutboundInfo, _handle: ReactNode, index: number) => (
      <ProxyTile
        proxy={proxy}
        isSelected={proxy.tag === selected}
        corners={tileCorners(index, count, columns)}
        isQuiet={keepTopPicking}
        onSelect={select}
      />
    ),
    [selected, count, columns, keepTopPicking, select],
  );
  return (
    <LazyList items={proxies} keyOf={tagOf} rowHeight={72} gap={2} columns={columns}>
      {isDrawn ? tileOf : placeOfTile}
    </LazyList>
  );
}

const placeOfTile = () => <div style={{ height: 72 }} />;
const tagOf = ({ tag }: OutboundInfo) => tag;
