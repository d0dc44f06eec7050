import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { configOptionRepositoryProvider } from "../data/config_option_repository.ts";

/** Takes all options in and out, and back to their defaults. */
export function OptionsMenu() {
  const { common, pages } = useTranslations();
  const { options } = pages.settings;
  const repository = useWatch(configOptionRepositoryProvider);
  return (
    <AdaptiveMenu
      items={[
        { title: options.import.clipboard, onTap: () => repository.importFromClipboard() },
        { title: options.import.file, dividerAfter: true, onTap: () => repository.importFromFile() },
        { title: options.export.anonymousToClipboard, onTap: () => repository.exportToClipboard(true) },
        { title: options.export.anonymousToFile, onTap: () => repository.exportToFile(true) },
        { title: options.export.allToClipboard, onTap: () => repository.exportToClipboard(false) },
        { title: options.export.allToFile, dividerAfter: true, onTap: () => repository.exportToFile(false) },
        { title: options.reset, onTap: () => repository.resetOptions() },
      ]}
      builder={(toggle) => (
        <IconButton edge="end" onClick={toggle} aria-label={common.showMore}>
          <MoreVertIcon />
        </IconButton>
      )}
    />
  );
}
