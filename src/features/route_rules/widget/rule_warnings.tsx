import WarningIcon from "@mui/icons-material/WarningRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color } from "../../../core/theme/css_colors.ts";

/** Heads the rows that only count in the VPN mode. */
export function OnlyTunModeWarning() {
  const { onlyTunMode } = useTranslations().pages.settings.routing.routeRule.rule;
  return (
    <Box sx={betweenLines}>
      <Typography variant="titleSmall" component="h2" sx={withSign}>
        <Sign />
        {onlyTunMode}
      </Typography>
    </Box>
  );
}

/** Stands above the title of a row that has no effect on this device. */
export function NotAvailableWarning() {
  const { notAvailableInThisPlatform } = useTranslations().pages.settings.routing.routeRule.rule;
  return (
    <Typography variant="labelSmall" component="span" color="textSecondary" sx={withSign}>
      <Sign />
      {notAvailableInThisPlatform}
    </Typography>
  );
}

function Sign() {
  return <WarningIcon sx={{ fontSize: 16, color: "caution" }} />;
}

const withSign = { display: "flex", alignItems: "center", gap: 0.5 };

const betweenLines = {
  display: "flex",
  alignItems: "center",
  gap: 1,
  px: 2,
  pt: 3,
  "&::before, &::after": { content: '""', flex: 1, borderTop: `1px solid ${color.outlineVariant}` },
};
