/*
 * Shows the app-wide settings: language, theme, analytics, motion, haptics, battery, memory, the
 * connection test address and the speed test. Rows tied to a preference read and write it
 * themselves, so the component wires up just the exceptions. These are the battery row, which
 * comes and goes with the device's state, the memory switch, which shows the opposite of what is
 * stored, and the speed test, which opens a dialog.
 */
import AnimationIcon from "@mui/icons-material/AnimationRounded";
import BatterySaverIcon from "@mui/icons-material/BatterySaverRounded";
import LinkIcon from "@mui/icons-material/LinkRounded";
import MemoryIcon from "@mui/icons-material/MemoryRounded";
import SpeedIcon from "@mui/icons-material/SpeedRounded";
import VibrationIcon from "@mui/icons-material/VibrationRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { ConfigOptions } from "../data/config_options.ts";
import { batteryOptimizationProvider } from "../notifier/battery_optimization.ts";
import { EnableAnalyticsPrefTile } from "../widget/enable_analytics_pref_tile.tsx";
import { LocalePrefTile } from "../widget/locale_pref_tile.tsx";
import { ThemeModePrefTile } from "../widget/theme_mode_pref_tile.tsx";

export default function GeneralPage() {
  const t = useTranslations().pages.settings.general;
  // The selector takes the bare value out of the provider's state. While that is missing or false
  // the battery row is left out, so it does not flash up before the answer is known, and it goes
  // away by itself once the device reports that the limits are lifted.
  const isHeldBack = useWatch(batteryOptimizationProvider, ({ value }) => value);
  const battery = useWatch(batteryOptimizationProvider.notifier);
  const dialogs = useWatch(dialogNotifierProvider);
  // The preference says that the limit is disabled while the row says that it is on, so the value
  // is negated both ways. A stored true shows the switch off; turning it on calls onChange(true),
  // which stores false. Dropping one of the two negations would make the switch jump back or show
  // the reverse of what applies.
  const [hasNoMemoryLimit, storeNoMemoryLimit] = usePreference(Preferences.disableMemoryLimit);
  return (
    <PageScaffold title={t.title}>
      <Section>
        <LocalePrefTile />
        <ThemeModePrefTile />
        <EnableAnalyticsPrefTile />
        <SwitchPreferenceWidget
          icon={<AnimationIcon />}
          title={t.reduceAnimations}
          subtitle={t.reduceAnimationsMsg}
          preference={Preferences.reduceAnimations}
        />
        <SwitchPreferenceWidget
          icon={<VibrationIcon />}
          title={t.hapticFeedback}
          preference={Preferences.hapticFeedback}
        />
        {isHeldBack && (
          <SettingRow
            kind="action"
            icon={<BatterySaverIcon />}
            title={t.ignoreBatteryOptimizations}
            subtitle={t.ignoreBatteryOptimizationsMsg}
            onClick={() => battery.requestIgnore()}
          />
        )}
        <SettingRow
          kind="switch"
          icon={<MemoryIcon />}
          title={t.memoryLimit}
          subtitle={t.memoryLimitMsg}
          checked={!hasNoMemoryLimit}
          onChange={(isOn) => storeNoMemoryLimit(!isOn)}
        />
        <InputPreferenceWidget
          icon={<LinkIcon />}
          title={t.connectionTestUrl}
          preference={ConfigOptions.connectionTestUrl}
          suggestions={[ConfigOptions.connectionTestUrl.entry.defaultValue]}
        />
        <SettingRow
          kind="action"
          icon={<SpeedIcon />}
          title={t.speedTest}
          onClick={() => dialogs.showSpeedTest({ start: false })}
        />
      </Section>
    </PageScaffold>
  );
}
