import DashboardCustomizeIcon from "@mui/icons-material/DashboardCustomizeRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { iconOf, labelOf, type QuickSettingsItem, quickSettingsItems } from "./quick_settings_items.tsx";

/** Each change counts at once, so that the sheet below follows. */
export default function QuickSettingsEditor({ close }: { close: Close<void> }) {
  const t = useTranslations();
  const { quickSettings, quickSettingsEdit, quickSettingsEditDone } = t.pages.home;
  const [chosen, choose] = usePreference(Preferences.quickSettingsItems);
  const [hasKillSwitch, showKillSwitch] = usePreference(ConfigOptions.killSwitchInQuickSettings);

  const isOn = (item: QuickSettingsItem) => (item === "killswitch" ? hasKillSwitch : chosen.includes(item));
  const turn = (item: QuickSettingsItem, isOn: boolean) =>
    item === "killswitch"
      ? showKillSwitch(isOn)
      : choose(quickSettingsItems.filter((other) => (other === item ? isOn : chosen.includes(other))));

  return (
    <AlertDialog
      icon={<DashboardCustomizeIcon />}
      title={quickSettings}
      actions={
        <Button variant="tonal" onClick={() => close()}>
          {quickSettingsEditDone}
        </Button>
      }
    >
      <Typography variant="bodyMedium" align="center">
        {quickSettingsEdit}
      </Typography>
      <Section>
        {quickSettingsItems.map((item) => {
          const Icon = iconOf[item];
          return (
            <SettingRow
              key={item}
              kind="switch"
              icon={<Icon color={isOn(item) ? "primary" : undefined} />}
              title={labelOf(item, t)}
              checked={isOn(item)}
              onChange={(isOn) => turn(item, isOn)}
            />
          );
        })}
      </Section>
    </AlertDialog>
  );
}
