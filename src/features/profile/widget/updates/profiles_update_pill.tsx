import DoneIcon from "@mui/icons-material/CheckCircleRounded";
import ProblemIcon from "@mui/icons-material/ErrorRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import CircularProgress from "@mui/material/CircularProgress";
import Slide from "@mui/material/Slide";
import { useEffect, useRef, useState } from "react";
import type { Translations } from "../../../../core/localization/translations.ts";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { snackBarBottomGap } from "../../../../core/notification/snack_bar_host.tsx";
import { useBreakpoint } from "../../../../core/router/adaptive_layout/breakpoint.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import type { Direction } from "../../../../core/widget/focus/nearest_in_direction.ts";
import { ProfilesUpdateRun } from "../../model/profiles_update_run.ts";
import { profilesUpdateRunProvider } from "../../notifier/profiles_update_run_notifier.ts";
import { showProfilesUpdate } from "../../notifier/start_profiles_update.ts";

/** Stands for an update of all subscriptions that goes on in the background, and leads back to it. */
export default function ProfilesUpdatePill() {
  const t = useTranslations();
  const app = useContainer();
  const gap = snackBarBottomGap(useBreakpoint());
  const run = useWatch(profilesUpdateRunProvider);
  const [shown, setShown] = useState(run); // the last one, while the pill leaves
  if (run && run !== shown) setShown(run);
  const isShown = !!run && !run.expanded;
  const isOver = isShown && run.finished && ProfilesUpdateRun.failures(run).length === 0;

  useEffect(() => {
    if (!isOver) return;
    const timer = setTimeout(() => app.read(profilesUpdateRunProvider.notifier).dismiss(), 5000);
    return () => clearTimeout(timer);
  }, [app, isOver]);

  // No page has it among its places, so a remote control gets here from a page's lower edge.
  const pill = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    const enter = (event: CustomEvent<Direction>) => {
      if (event.defaultPrevented || event.detail !== "down" || !pill.current) return;
      event.preventDefault();
      pill.current.focus();
    };
    document.body.addEventListener("focusedge", enter);
    return () => document.body.removeEventListener("focusedge", enter);
  }, []);

  return (
    <Box sx={{ ...place, bottom: `calc(${gap}px + env(safe-area-inset-bottom))` }}>
      <Slide direction="up" in={isShown} mountOnEnter unmountOnExit>
        <ButtonBase ref={pill} onClick={() => showProfilesUpdate(app)} sx={look}>
          {shown && <Face run={shown} t={t} />}
        </ButtonBase>
      </Slide>
    </Box>
  );
}

function Face({ run, t }: { run: ProfilesUpdateRun; t: Translations }) {
  const { pill, pillDone, stat } = t.pages.profiles.updateAll;
  const done = ProfilesUpdateRun.done(run);
  const total = ProfilesUpdateRun.total(run);
  const failed = ProfilesUpdateRun.failures(run).length;
  if (!run.finished) {
    const value = total > 0 ? (done / total) * 100 : 0;
    return (
      <>
        <CircularProgress
          aria-hidden
          size={20}
          thickness={6.5}
          enableTrackSlot
          variant={run.items ? "determinate" : "indeterminate"}
          value={value}
          sx={{ color: "inversePrimary" }}
        />
        {pill({ done, total })}
      </>
    );
  }
  const counts = [
    `${stat.updated} ${ProfilesUpdateRun.updated(run)}`,
    ...(failed > 0 ? [`${stat.failed} ${failed}`] : []),
  ];
  return (
    <>
      {failed > 0 ? <ProblemIcon sx={{ color: "errorContainer" }} /> : <DoneIcon sx={{ color: "successContainer" }} />}
      {[pillDone, ...counts].join(" · ")}
    </>
  );
}

const place = {
  position: "fixed",
  insetInline: 16,
  zIndex: "snackbar",
  display: "flex",
  justifyContent: "center",
  pointerEvents: "none",
} as const;

const look = {
  gap: 1.25,
  minHeight: 48,
  px: 2,
  py: 1,
  borderRadius: 999,
  boxShadow: 6,
  bgcolor: "inverseSurface",
  color: "inverseOnSurface",
  typography: "labelLarge",
  pointerEvents: "auto",
};
