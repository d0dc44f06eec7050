/*
 * Lays out the profiles as a full page: updating, removing inactive ones and sorting are icons at
 * the top, and adding is a floating button. The page holds no state of its own; each action goes
 * through the container to a notifier, a dialog or a sheet. The list gets two callbacks: a move is
 * passed on to the profiles notifier as a pair of positions, and leaving goes to the home route.
 */
import AddIcon from "@mui/icons-material/AddRounded";
import DeleteSweepIcon from "@mui/icons-material/DeleteSweepOutlined";
import SortIcon from "@mui/icons-material/SortRounded";
import SyncIcon from "@mui/icons-material/SyncRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { FloatingButton } from "../../../core/widget/inputs/floating_button.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { profilesNotifierProvider } from "../notifier/profiles_notifier.ts";
import { removeInactiveProfiles } from "../notifier/remove_inactive_profiles.ts";
import { startProfilesUpdate } from "../notifier/start_profiles_update.ts";
import { ProfilesList } from "../widget/profiles_list.tsx";

/** There is no such page without a profile. */
export default function ProfilesPage() {
  const { common, pages } = useTranslations();
  // The handlers read their providers when they are used, so the page doesn't subscribe to them
  // and isn't rendered again when they change.
  const app = useContainer();
  // A page has no close function like a sheet, so the list is left by navigation.
  const router = useRouter();
  // Here removeInactive is a group of texts, of which the tooltip shows action; the function that
  // does the removing is removeInactiveProfiles.
  const { title, add, updateSubscriptions, removeInactive } = pages.profiles;
  return (
    <PageScaffold
      title={title}
      actions={
        <>
          <Tooltip title={updateSubscriptions}>
            <IconButton onClick={() => startProfilesUpdate(app)}>
              <SyncIcon />
            </IconButton>
          </Tooltip>
          <Tooltip title={removeInactive.action}>
            <IconButton onClick={() => removeInactiveProfiles(app)}>
              <DeleteSweepIcon />
            </IconButton>
          </Tooltip>
          <Tooltip title={common.sort}>
            <IconButton edge="end" onClick={() => app.read(dialogNotifierProvider).showSortProfiles()}>
              <SortIcon />
            </IconButton>
          </Tooltip>
        </>
      }
      footer={
        <FloatingButton variant="extended" onClick={() => app.read(bottomSheetsNotifierProvider).showAddProfile()}>
          <AddIcon />
          {add}
        </FloatingButton>
      }
    >
      <Box sx={{ pt: 1 }}>
        <ProfilesList
          onMove={(from, to) => app.read(profilesNotifierProvider.notifier).reorder(from, to)}
          leave={() => router.go("home")}
        />
      </Box>
    </PageScaffold>
  );
}
