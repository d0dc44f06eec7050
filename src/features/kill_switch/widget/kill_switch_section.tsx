import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { PageLink } from "../../common/widget/page_link.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { KillSwitchIcon } from "./kill_switch_icon.tsx";

/** The way from the settings to the kill switch, and whether it is on. */
export function KillSwitchSection() {
  const t = useTranslations().pages.killSwitch;
  const isOn = useWatch(ConfigOptions.killSwitch);
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  const [whileOn, whileOff] = hasCustomRouting ? [t.tipCustomRouting, t.off] : [t.tipBlocks, t.subtitle];
  return (
    <PageLink
      route="killSwitchOptions"
      icon={<KillSwitchIcon on={isOn} size={24} />}
      title={t.title}
      subtitle={isOn ? <Box sx={{ color: "error.main" }}>{`${t.on} · ${whileOn}`}</Box> : whileOff}
    />
  );
}
