import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { LazyList } from "../../../core/widget/lazy_list.tsx";
import { profilesNotifierProvider } from "../notifier/profiles_notifier.ts";
import { ProfileTile } from "./profile_tile.tsx";

interface Props {
  onMove?: (from: number, to: number) => void;
  closeSheet?: () => void;
}

export function ProfilesList({ onMove, closeSheet }: Props) {
  const t = useTranslations();
  const { value: profiles, error } = useWatch(profilesNotifierProvider);
  if (profiles) {
    return (
      <LazyList
        items={profiles}
        keyOf={({ id }) => id}
        rowHeight={88}
        gap={12}
        onMove={onMove}
        isFixed={({ active, pinned }) => active || pinned}
      >
        {(profile, dragHandle) => <ProfileTile {...{ profile, dragHandle, closeSheet }} />}
      </LazyList>
    );
  }
  return (
    <Box sx={{ m: "auto", py: 4 }}>
      {error ? <Typography>{ErrorPresenter.presentShortError(t, error)}</Typography> : <CircularProgress />}
    </Box>
  );
}
