import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { flipQuickToggle, type QuickToggle, quickToggleOn } from "../../home_widget/notifier/quick_toggle.ts";
import { iconOf, labelOf } from "./quick_settings_items.tsx";

/** One of the switches that the home-screen widget has too. */
export function ToggleRow({ toggle }: { toggle: QuickToggle }) {
  const t = useTranslations();
  const app = useContainer();
  const isOn = useWatch(quickToggleOn(toggle));
  const Icon = iconOf[toggle];
  return (
    <SettingRow
      kind="switch"
      icon={<Icon />}
      title={labelOf(toggle, t)}
      checked={isOn}
      onChange={() => void flipQuickToggle(app, toggle)}
    />
  );
}
