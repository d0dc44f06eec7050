import CheckIcon from "@mui/icons-material/CheckRounded";
import ProblemIcon from "@mui/icons-material/PriorityHighRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { tint } from "../../../../core/theme/css_colors.ts";
import { AnimatedSwitch, popIn } from "../../../../core/widget/motion/animated_switch.tsx";
import { ProfilesUpdateRun } from "../../model/profiles_update_run.ts";

/** How far an update of all subscriptions is, and whether anything failed. */
export function ProfilesUpdateRing({ run }: { run: ProfilesUpdateRun }) {
  const { finished, items } = run;
  const done = ProfilesUpdateRun.done(run);
  const total = ProfilesUpdateRun.total(run);
  const hasFailed = ProfilesUpdateRun.failures(run).length > 0;
  return (
    <Box sx={{ ...ring, color: finished ? (hasFailed ? "error.main" : "success.main") : "primary.main" }}>
      <CircularProgress
        aria-hidden
        color="inherit"
        size={96}
        thickness={2.75}
        enableTrackSlot
        variant={items ? "determinate" : "indeterminate"}
        value={total > 0 ? (done / total) * 100 : 100}
      />
      <AnimatedSwitch id={finished ? "end" : "count"} duration={350} enter={popIn}>
        {finished ? (
          <Box sx={{ "& svg": { display: "block", fontSize: 44 } }}>{hasFailed ? <ProblemIcon /> : <CheckIcon />}</Box>
        ) : (
          items && (
            <Typography variant="titleMedium" dir="ltr">
              {done}/{total}
            </Typography>
          )
        )}
      </AnimatedSwitch>
    </Box>
  );
}

const ring = {
  display: "grid",
  placeItems: "center",
  borderRadius: "50%",
  background: `radial-gradient(closest-side, ${tint("currentColor", 18)}, transparent)`,
  transition: "color 350ms",
  "& > *": { gridArea: "1 / 1" },
  "& circle": { strokeLinecap: "round" },
};
