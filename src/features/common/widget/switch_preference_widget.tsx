import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { SettingRow, type SettingRowProps } from "../../../core/widget/lists/setting_row.tsx";

/** A row for a preference that is on or off. */
export function SwitchPreferenceWidget({ preference, ...row }: SettingRowProps & { preference: Preference<boolean> }) {
  const [isOn, store] = usePreference(preference);
  return <SettingRow kind="switch" checked={isOn} onChange={store} {...row} />;
}
