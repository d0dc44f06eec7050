import HistoryIcon from "@mui/icons-material/HistoryRounded";
import AlphabetIcon from "@mui/icons-material/SortByAlphaRounded";
import OwnOrderIcon from "@mui/icons-material/SwapVertRounded";
import Box from "@mui/material/Box";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ProfilesSort, profilesSorts } from "../../../core/model/profiles_sort.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { profilesSortNotifierProvider } from "../notifier/profiles_sort_notifier.ts";

const icons = { lastUpdate: <HistoryIcon />, name: <AlphabetIcon />, manual: <OwnOrderIcon /> };

/** Each choice shows at once in the list behind the dialog; the chosen order turns around with another tap. */
export default function SortProfilesDialog() {
  const t = useTranslations();
  const { by, mode } = useWatch(profilesSortNotifierProvider);
  const notifier = useWatch(profilesSortNotifierProvider.notifier);
  return (
    <AlertDialog title={t.dialogs.sortProfiles.title}>
      <Box role="radiogroup" sx={{ mx: -2 }}>
        {profilesSorts.map((sort) => (
          <ListItemButton
            key={sort}
            role="radio"
            aria-checked={sort === by}
            selected={sort === by}
            autoFocus={sort === by}
            onClick={() => (sort === by ? notifier.toggleMode() : notifier.changeSort(sort))}
            sx={{ borderRadius: 3 }}
          >
            <ListItemIcon>{icons[sort]}</ListItemIcon>
            <ListItemText
              primary={ProfilesSort.present(sort, t)}
              secondary={sort === by && ProfilesSort.directionLabel(sort, mode, t)}
              slotProps={{ secondary: { color: "primary" } }}
            />
          </ListItemButton>
        ))}
      </Box>
    </AlertDialog>
  );
}
