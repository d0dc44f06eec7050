import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { chosen } from "../../../core/theme/css_colors.ts";
import type { AppChanges } from "../notifier/share_app_changes.ts";

/** Invites the user to tell the makers of the automatic selection what it should change. */
export function ShareChangesBar(changes: AppChanges) {
  const { common, pages } = useTranslations();
  const { share } = pages.settings.routing.appBasedRouting;
  const app = useContainer();
  const { added, removed } = changes;
  const summary = [
    removed.length > 0 && share.removed({ n: removed.length }),
    added.length > 0 && share.added({ n: added.length }),
  ];
  return (
    <Box sx={bar}>
      <Box sx={{ flex: "1 1 12em" }}>
        <Typography variant="titleSmall">{share.invite}</Typography>
        <Typography variant="bodyMedium">{summary.filter(Boolean).join(" · ")}</Typography>
      </Box>
      <Button variant="contained" onClick={() => app.read(bottomSheetsNotifierProvider).showAppListShare(changes)}>
        {common.share}
      </Button>
    </Box>
  );
}

const bar = {
  ...chosen,
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  gap: 1,
  width: "calc(100% - 32px)",
  maxWidth: 808,
  mx: "auto",
  px: 2,
  py: 1.5,
  borderRadius: "20px 20px 0 0",
  "main:has(input:focus) &": { display: "none" }, // the keyboard leaves no room for it
};
