import AutoAwesomeIcon from "@mui/icons-material/AutoAwesomeRounded";
import ContrastIcon from "@mui/icons-material/ContrastRounded";
import DarkModeIcon from "@mui/icons-material/DarkModeRounded";
import LightModeIcon from "@mui/icons-material/LightModeRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { appThemeModes, themePreferencesProvider } from "../../../core/theme/theme_preferences.ts";
import { ChoiceRow } from "../../common/widget/choice_row.tsx";

const icons = {
  system: <AutoAwesomeIcon />,
  light: <LightModeIcon />,
  dark: <DarkModeIcon />,
  black: <ContrastIcon />,
};

export function ThemeModePrefTile() {
  const { general } = useTranslations().pages.settings;
  const mode = useWatch(themePreferencesProvider);
  const notifier = useWatch(themePreferencesProvider.notifier);
  return (
    <ChoiceRow
      icon={icons[mode]}
      title={general.themeMode}
      selected={mode}
      choices={appThemeModes}
      present={(choice) => general.themeModes[choice]}
      onPick={(choice) => notifier.changeThemeMode(choice)}
      onReset={() => notifier.changeThemeMode("system")}
    />
  );
}
