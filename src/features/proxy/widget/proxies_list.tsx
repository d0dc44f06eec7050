import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { useCallback } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { LazyList } from "../../../core/widget/lazy_list.tsx";
import type { OutboundGroup, OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { KeepTopFooter } from "../keep_top/keep_top_footer.tsx";
import { proxiesOverviewNotifierProvider } from "../notifier/proxies_overview_notifier.ts";
import { GroupSwitcher } from "./group_switcher.tsx";
import { ProxyTile } from "./proxy_tile.tsx";
import { RestingProxiesHeader } from "./resting_proxies_header.tsx";

/** The outbounds of the shown group, those that sleep after the others. */
export function ProxiesList() {
  const { connection, pages } = useTranslations();
  const app = useContainer();
  const { value: group, kind } = useWatch(proxiesOverviewNotifierProvider);
  const isRunning = useWatch(serviceRunningProvider);
  const [isAsleepShown, showAsleep] = usePreference(Preferences.showSleepingProxies);
  if (group) {
    const asleep = group.items.filter(({ resting }) => resting);
    return (
      <>
        <GroupSwitcher shown={group} />
        <Box sx={{ display: "flex", flexDirection: group.keepTopPicking ? "column-reverse" : "column" }}>
          <Tiles group={group} proxies={group.items.filter(({ resting }) => !resting)} />
          <KeepTopFooter group={group} />
        </Box>
        {asleep.length > 0 && (
          <RestingProxiesHeader
            count={asleep.length}
            isOpen={isAsleepShown}
            onToggle={() => showAsleep(!isAsleepShown)}
          />
        )}
        {isAsleepShown && <Tiles group={group} proxies={asleep} />}
      </>
    );
  }
  const { loadFailed, empty, connectToSeeProxies } = pages.proxies;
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

function Tiles({ group, proxies }: { group: OutboundGroup; proxies: readonly OutboundInfo[] }) {
  const overview = useWatch(proxiesOverviewNotifierProvider.notifier);
  const { tag: groupTag, selected, keepTopPicking } = group;
  const select = useCallback((tag: string) => overview.changeProxy(groupTag, tag), [overview, groupTag]);
  const [first, last] = [proxies[0]?.tag, proxies.at(-1)?.tag];
  const tileOf = useCallback(
    (proxy: OutboundInfo) => (
      <ProxyTile
        proxy={proxy}
        isSelected={proxy.tag === selected}
        isFirst={proxy.tag === first}
        isLast={proxy.tag === last}
        isQuiet={keepTopPicking}
        onSelect={select}
      />
    ),
    [selected, first, last, keepTopPicking, select],
  );
  return (
    <LazyList items={proxies} keyOf={tagOf} rowHeight={72} gap={2}>
      {tileOf}
    </LazyList>
  );
}

const tagOf = ({ tag }: OutboundInfo) => tag;
