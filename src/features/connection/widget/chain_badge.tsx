import DoorIcon from "@mui/icons-material/MeetingRoomRounded";
import ShieldIcon from "@mui/icons-material/ShieldRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color } from "../../../core/theme/css_colors.ts";
import { activeProxyCardProvider } from "../../proxy/notifier/active_proxy_card.ts";
import { connectionHealthProvider } from "../../proxy/notifier/connection_health.ts";
import { StepBadge } from "../../proxy/widget/card/step_badge.tsx";
import { hopLine } from "../model/connection_look.ts";

/** The hop that the tunnel is chained through and how it is doing, on the rim of the connect button. */
export default function ChainBadge() {
  const t = useTranslations();
  const sheets = useWatch(bottomSheetsNotifierProvider);
  const step = useWatch(activeProxyCardProvider, (card) => card?.hopStep);
  const health = useWatch(connectionHealthProvider);
  if (!step || !health) return null;
  const line = hopLine(health, t);
  return (
    <ButtonBase aria-label={line} title={line} onClick={() => sheets.showConnectionHealth()} sx={badge}>
      {health.chain === "unblocker" ? <DoorIcon data-directed /> : <ShieldIcon />}
      <Box sx={{ position: "absolute", right: -2, bottom: -2 }}>
        <StepBadge step={step} />
      </Box>
    </ButtonBase>
  );
}

const badge = {
  position: "absolute",
  left: "-2%",
  top: "-2%",
  width: 44,
  height: 44,
  borderRadius: "50%",
  "--surface": color.card,
  backgroundColor: "var(--surface)",
  color: color.onSurfaceVariant,
  boxShadow: `0 0 0 3px ${color.page}`,
  "&::after": { content: '""', position: "absolute", inset: -2 }, // 48 for the finger
};
