import UpdatedIcon from "@mui/icons-material/CheckCircleRounded";
import FailedIcon from "@mui/icons-material/ErrorRounded";
import WaitingIcon from "@mui/icons-material/RadioButtonUncheckedRounded";
import CircularProgress from "@mui/material/CircularProgress";
import ListItem from "@mui/material/ListItem";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../../core/model/error_presenter.ts";
import { LazyList } from "../../../../core/widget/lists/lazy_list.tsx";
import type { ProfileUpdateItem } from "../../model/profiles_update_run.ts";

/** The subscriptions that are being updated, one after another. */
export function ProfilesUpdateSteps({ items }: { items: readonly ProfileUpdateItem[] }) {
  return (
    <LazyList items={items} keyOf={({ profile }) => profile.id} rowHeight={60} gap={0}>
      {(item) => <Step {...item} />}
    </LazyList>
  );
}

const looks = {
  waiting: { color: "outline", icon: <WaitingIcon sx={{ fontSize: 14 }} /> },
  updating: { color: "primary.main", icon: <CircularProgress size={18} thickness={6} aria-hidden /> },
  updated: { color: "success.main", icon: <UpdatedIcon /> },
  failed: { color: "error.main", icon: <FailedIcon /> },
};

function Step({ profile, step, error }: ProfileUpdateItem) {
  const t = useTranslations();
  const { color, icon } = looks[step];
  const state = step === "failed" ? ErrorPresenter.presentShortError(t, error) : t.pages.profiles.updateAll[step];
  return (
    <ListItem
      component="div"
      disableGutters
      sx={{ gap: 2, opacity: step === "waiting" ? 0.55 : 1, transition: "opacity 350ms" }}
    >
      <ListItemIcon sx={{ color, justifyContent: "center" }}>{icon}</ListItemIcon>
      <ListItemText
        primary={<bdi>{profile.name}</bdi>}
        secondary={state}
        slotProps={{ primary: { noWrap: true }, secondary: { noWrap: true, sx: { color } } }}
        sx={{ m: 0 }}
      />
    </ListItem>
  );
}
