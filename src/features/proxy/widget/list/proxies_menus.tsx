import FlagIcon from "@mui/icons-material/FlagOutlined";
import HistoryIcon from "@mui/icons-material/HistoryRounded";
import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import SignalIcon from "@mui/icons-material/SignalCellularAltRounded";
import SortIcon from "@mui/icons-material/SortRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { usePreference } from "../../../../core/preferences/use_preference.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { AdaptiveMenu, type AdaptiveMenuItem } from "../../../../core/widget/sheets/adaptive_menu.tsx";
import { serviceRunningProvider } from "../../../connection/notifier/service_running.ts";
import {
  proxiesSortNotifierProvider,
  proxyFlagNotifierProvider,
  proxyPingStyleNotifierProvider,
} from "../../data/proxy_list_preferences.ts";
import { proxyFlags } from "../../model/outbound_flag.ts";
import { proxiesSorts } from "../../model/outbound_order.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";

export function ProxiesSortMenu() {
  const { sort: title, sortOptions } = useTranslations().pages.proxies;
  const [sort, store] = usePreference(proxiesSortNotifierProvider);
  const items = proxiesSorts.map((choice) => ({
    title: sortOptions[choice],
    isSelected: choice === sort,
    onTap: () => void store(choice),
  }));
  return <SortMenu title={title} items={items} />;
}

export function SortMenu({ title, items }: { title: string; items: readonly AdaptiveMenuItem[] }) {
  return (
    <AdaptiveMenu
      items={items}
      builder={(toggle) => (
        <Tooltip title={title}>
          <IconButton onClick={toggle}>
            <SortIcon data-directed />
          </IconButton>
        </Tooltip>
      )}
    />
  );
}

export function ProxiesMenu() {
  const { common, pages } = useTranslations();
  const { signalStyle, clearUsedMarks, flag: flagTexts } = pages.proxies;
  const app = useContainer();
  const [style, storeStyle] = usePreference(proxyPingStyleNotifierProvider);
  const [flag, storeFlag] = usePreference(proxyFlagNotifierProvider);
  const isRunning = useWatch(serviceRunningProvider);
  const chooseFlag = async () => {
    const { title, ...labels } = flagTexts;
    const choice = { title, labels, options: proxyFlags, selected: flag, defaultOption: "bubble" as const };
    const picked = await app.read(dialogNotifierProvider).showSettingRadio(choice);
    if (picked) await storeFlag(picked);
  };
  return (
    <AdaptiveMenu
      items={[
        {
          title: signalStyle,
          icon: <SignalIcon fontSize="small" />,
          isChecked: style === "signal",
          onTap: () => void storeStyle(style === "signal" ? "number" : "signal"),
        },
        { title: flagTexts.title, icon: <FlagIcon fontSize="small" />, onTap: chooseFlag },
        {
          title: clearUsedMarks,
          icon: <HistoryIcon fontSize="small" />,
          disabled: !isRunning,
          onTap: () => app.read(proxiesOverviewNotifierProvider.notifier).clearUsedMarks(),
        },
      ]}
      builder={(toggle) => (
        <IconButton edge="end" aria-label={common.showMore} onClick={toggle}>
          <MoreVertIcon />
        </IconButton>
      )}
    />
  );
}
