import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Logo } from "../../../core/widget/logo.tsx";

export function HomeTitle() {
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 1 }}>
      <Box sx={{ display: "flex", color: "primary.main" }}>
        <Logo size={28} />
      </Box>
      <Box
        sx={{
          display: "flex",
          flexDirection: { xs: "column", sm: "row" },
          alignItems: { xs: "start", sm: "center" },
          columnGap: 1,
          minWidth: 0,
        }}
      >
        <Typography variant="titleLarge" component="h1" noWrap sx={{ fontSize: "min(1.375rem, 28px)" }}>
          Larkfell
        </Typography>
        <AppVersionLabel />
      </Box>
    </Box>
  );
}

function AppVersionLabel() {
  const { common } = useTranslations();
  const version = useWatch(appInfoProvider, ({ value }) => value?.presentVersion);
  return (
    version && (
      <Box
        component="bdi"
        dir="ltr"
        role="img"
        aria-label={`${common.version} ${version}`}
        sx={{
          px: 0.75,
          borderRadius: 1,
          typography: "bodySmall",
          fontSize: "min(0.75rem, 16px)",
          bgcolor: "secondaryContainer",
          color: "onSecondaryContainer",
        }}
      >
        {version}
      </Box>
    )
  );
}
