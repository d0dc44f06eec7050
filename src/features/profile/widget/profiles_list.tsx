import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";

import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { profilesNotifierProvider } from "../notifier/profiles_notifier.ts";
import { ProfileActionsMenu } from "./profile_actions_menu.tsx";
import { ProfileTile } from "./profile_tile.tsx";

interface Props {
  onMove?: (from: number, to: number) => void;
  /** Leaves the list, in which another profile was made the active one. */
  leave: () => void;
}

/** All profiles, to choose the active one. */
export function ProfilesList({ onMove, leave }: Props) {
  const t = useTranslations();
  const app = useContainer();
  const { value: profiles, error } = useWatch(profilesNotifierProvider);
  const select = (id: string) => {
    void app.read(profilesNotifierProvider.notifier).selectActiveProfile(id);
    leave();
  };
  if (profiles) {
    return (
      <LazyList items={profiles} keyOf={idOf} rowHeight={88} gap={12} onMove={onMove} isFixed={isFixed}>
        {(profile, dragHandle) => (
          <ProfileTile
            profile={profile}
            menu={<ProfileActionsMenu profile={profile} />}
            dragHandle={dragHandle}
            onSelect={() => select(profile.id)}
          />
        )}
      </LazyList>
    );
  }
  return (
    <Box sx={{ m: "auto", py: 4 }}>
      {error ? <Typography>{ErrorPresenter.presentShortError(t, error)}</Typography> : <CircularProgress />}
    </Box>
  );
}

const idOf = ({ id }: ProfileEntity) => id;
const isFixed = ({ active, pinned }: ProfileEntity) => active || pinned;
