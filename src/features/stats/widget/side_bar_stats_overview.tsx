import DownIcon from "@mui/icons-material/ArrowDownwardRounded";
import UpIcon from "@mui/icons-material/ArrowUpwardRounded";
import DownloadIcon from "@mui/icons-material/DownloadRounded";
import ExpandMoreIcon from "@mui/icons-material/ExpandMoreRounded";
import SwapVertIcon from "@mui/icons-material/SwapVertRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { ByteFormatter } from "../../../core/utils/format/byte_formatter.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { statsNotifierProvider } from "../notifier/stats_notifier.ts";
import { StatsCard } from "./stats_card.tsx";

const showAllSidebarStatsProvider = PreferencesNotifier.createAutoDispose("show_all_sidebar_stats");

/** The tunnel's traffic at the foot of the navigation rail. */
export default function SideBarStatsOverview() {
  const { common, components } = useTranslations();
  const t = components.stats;
  const [showsAll, showAll] = usePreference(showAllSidebarStatsProvider);
  const { uplink, downlink, uplinkTotal, downlinkTotal } = useWatch(statsNotifierProvider, ({ value }) => ({
    uplink: ByteFormatter.speed(value?.uplink),
    downlink: ByteFormatter.speed(value?.downlink),
    uplinkTotal: ByteFormatter.size(value?.uplinkTotal),
    downlinkTotal: ByteFormatter.size(value?.downlinkTotal),
  }));
  const both = (up: string, down: string) => [
    { icon: <UpIcon />, label: t.uplink, value: up },
    { icon: <DownIcon />, label: t.downlink, value: down },
  ];
  return (
    <Box sx={{ px: 1.5, pb: 2 }}>
      <Button
        size="small"
        onClick={() => void showAll(!showsAll)}
        startIcon={<ExpandMoreIcon sx={{ rotate: showsAll ? "0deg" : "180deg", transition: "rotate 250ms" }} />}
      >
        {showsAll ? common.showLess : common.showMore}
      </Button>
      <AnimatedSwitch id={String(showsAll)} align="end stretch">
        <Box sx={{ display: "grid", gap: 1, px: 1.5, pt: 1 }}>
          {showsAll ? (
            <>
              <StatsCard title={t.trafficLive} stats={both(uplink, downlink)} />
              <StatsCard title={t.trafficTotal} stats={both(uplinkTotal, downlinkTotal)} />
            </>
          ) : (
            <StatsCard
              title={t.traffic}
              stats={[
                { icon: <DownloadIcon />, label: t.speed, value: downlink },
                { icon: <SwapVertIcon />, label: t.totalTransferred, value: downlinkTotal },
              ]}
            />
          )}
        </Box>
      </AnimatedSwitch>
    </Box>
  );
}
