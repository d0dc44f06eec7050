/*
 * Shows the list of profiles in a sheet, with sorting and the update of all subscriptions as
 * buttons in the footer. The list gets the sheet's own close as its way to leave, and no handler
 * for moving profiles. Neither button closes the sheet itself: sorting and updating open their
 * dialogs from here.
 */
import SortIcon from "@mui/icons-material/SortRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer, useListen } from "../../../core/state/react.tsx";
import { sheetFooter } from "../../../core/widget/sheets/draggable_sheet.tsx";
import { profilesNotifierProvider } from "../notifier/profiles_notifier.ts";
import { startProfilesUpdate } from "../notifier/start_profiles_update.ts";
import { ProfilesList } from "../widget/profiles_list.tsx";

/** All profiles, to choose from; on phones in place of a page. */
export default function ProfilesModal({ close }: { close: Close<void> }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  // Closes the sheet once the list is empty, such as after the last profile was deleted. While the
  // list has no value yet, the length is undefined rather than 0, and the sheet stays.
  useListen(profilesNotifierProvider, (_, { value }) => value?.length === 0 && close());
  return (
    <>
      <Box sx={{ px: 1.5 }}>
        <ProfilesList leave={close} />
      </Box>
      <Box sx={sheetFooter}>
        <Button
          variant="contained"
          startIcon={<SortIcon />}
          onClick={() => app.read(dialogNotifierProvider).showSortProfiles()}
        >
          {common.sort}
        </Button>
        <Button variant="contained" startIcon={<SyncIcon />} onClick={() => startProfilesUpdate(app)}>
          {pages.profiles.updateSubscriptions}
        </Button>
      </Box>
    </>
  );
}
