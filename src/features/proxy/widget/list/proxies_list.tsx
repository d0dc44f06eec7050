import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { type ReactNode, useCallback, useEffect, useState } from "react";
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
  const { loadFailed, empty, connectToSeeProxies } = pages.proxies;
  if (group) return <Group group={group} />;
  return (
    <Box sx={{ display: "grid", justifyItems: "center", gap: 1.5, m: "auto", p: 3, textAlign: "center" }}>
      {kind === "loading" && <CircularProgress />}
      {kind === "error" && (
        <>
          <Typography>{loadFailed}</Typography>
          <Button onClick={() => app.invalidate(proxiesOverviewNotifierProvider)}>{connection.tapToRetry}</Button>
        </>
      )}
      {kind === "data" && <Typography color="textSecondary">{isRunning ? empty : connectToSeeProxies}</Typography>}
    </Box>
  );
}

function Group({ group }: { group: OutboundGroup }) {
  const [isAsleepShown, showAsleep] = usePreference(Preferences.showSleepingProxies);
  const awake = group.items.filter(({ resting }) => !resting);
  const asleep = group.items.filter(({ resting }) => resting);
  const [columns, onPage] = usePageColumns(420);
  const drawn = useDrawnTiles();
  return (
    <Box ref={onPage} sx={{ display: "flex", flexDirection: "column" }}>
      <GroupSwitcher shown={group} />
      <Box sx={{ display: "flex", flexDirection: group.keepTopPicking ? "column-reverse" : "column" }}>
        <Tiles group={group} proxies={awake} columns={columns} drawn={drawn} />
        {drawn > 0 && <KeepTopFooter group={group} />}
      </Box>
      {asleep.length > 0 && (
        <RestingProxiesHeader
          count={asleep.length}
          isOpen={isAsleepShown}
          onToggle={() => showAsleep(!isAsleepShown)}
        />
      )}
      {isAsleepShown && <Tiles group={group} proxies={asleep} columns={columns} drawn={drawn - awake.length} />}
    </Box>
  );
}

/** More tiles than any screen has room for. */
const screenful = 120;

/**
 * How many tiles are drawn of a list that has just opened: a few more with each frame, since all at once would block a
 * slow phone. React's own background work would begin anew with each list that the core sends.
 */
function useDrawnTiles(): number {
  const [drawn, setDrawn] = useState(0);
  useEffect(() => {
    const frame = requestAnimationFrame(() =>
      setDrawn(drawn < screenful ? drawn + (drawn < 24 ? 2 : 8) : Number.POSITIVE_INFINITY),
    );
    return () => cancelAnimationFrame(frame);
  }, [drawn]);
  return drawn;
}

interface TilesProps {
  group: OutboundGroup;
  proxies: readonly OutboundInfo[];
  columns: number;
  /** The tiles after so many only have their places yet. */
  drawn: number;
}

function Tiles({ group, proxies, columns, drawn }: TilesProps) {
  const overview = useWatch(proxiesOverviewNotifierProvider.notifier);
  const { tag: groupTag, selected, keepTopPicking } = group;
  const select = useCallback((tag: string) => overview.changeProxy(groupTag, tag), [overview, groupTag]);
  const count = proxies.length;
  const tileOf = useCallback(
    (proxy: OutboundInfo, _handle: ReactNode, index: number) =>
      index < drawn ? (
        <ProxyTile
          proxy={proxy}
          isSelected={proxy.tag === selected}
          corners={tileCorners(index, count, columns)}
          isQuiet={keepTopPicking}
          onSelect={select}
        />
      ) : (
        <div style={{ height: 72 }} />
      ),
    [drawn, selected, count, columns, keepTopPicking, select],
  );
  return (
    <LazyList items={proxies} keyOf={tagOf} rowHeight={72} gap={2} columns={columns}>
      {tileOf}
    </LazyList>
  );
}

const tagOf = ({ tag }: OutboundInfo) => tag;
