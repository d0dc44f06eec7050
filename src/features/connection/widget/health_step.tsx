import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import Switch from "@mui/material/Switch";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { TapRow } from "../../../core/widget/lists/tap_row.tsx";
import type { StepStatus } from "../../proxy/model/active_proxy_card_data.ts";
import { StepBadge } from "../../proxy/widget/card/step_badge.tsx";
import { StepRail } from "../../proxy/widget/card/step_rail.tsx";
import type { HealthState } from "../model/connection_health.ts";
import { healthColor } from "./health_color.ts";

const stepOf: Readonly<Record<HealthState, StepStatus>> = {
  ok: "connected",
  pending: "connecting",
  failed: "failed",
  blocked: "waiting",
};

interface Props {
  state: HealthState;
  icon: ReactNode;
  title: string;
  detail: ReactNode;
  /** What can help. */
  action?: ReactNode;
  /** For a step that can be left out. */
  toggle?: { isOn: boolean; onChange: (isOn: boolean) => void };
}

/** One step of the traffic's way, with a line that leads on to the next one. */
export function HealthStep({ state, icon, title, detail, action, toggle }: Props) {
  const content = (
    <>
      <Box sx={picture} style={{ "--state": healthColor[state] } as object}>
        {icon}
        <Box sx={{ position: "absolute", right: -4, bottom: -4 }}>
          <StepBadge step={stepOf[state]} />
        </Box>
      </Box>
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Typography variant="titleSmall" component="h3">
          {title}
        </Typography>
        <Typography variant="bodyMedium" color={state === "failed" ? "error" : "textSecondary"}>
          {detail}
        </Typography>
        {action && <Box sx={{ pt: 1 }}>{action}</Box>}
      </Box>
      {toggle && <Switch checked={toggle.isOn} inert />}
    </>
  );
  return (
    <Box component="li" sx={step}>
      <Box sx={rail}>
        <StepRail step={stepOf[state]} />
      </Box>
      {toggle ? (
        <TapRow label={title} isSelected={toggle.isOn} onTap={() => toggle.onChange(!toggle.isOn)} sx={row}>
          {content}
        </TapRow>
      ) : (
        <Box sx={row}>{content}</Box>
      )}
    </Box>
  );
}

const comeIn = keyframes({ from: { opacity: 0, transform: "translateY(15%)" } });

const step = {
  position: "relative",
  listStyle: "none",
  pb: 1.5,
  animation: `${comeIn} 220ms cubic-bezier(0.33, 1, 0.68, 1) backwards`,
  "&:nth-of-type(2)": { animationDelay: "60ms" },
  "&:nth-of-type(3)": { animationDelay: "120ms" },
  "&:last-of-type > :first-of-type": { display: "none" }, // nothing to lead to
};

const rail = { position: "absolute", left: 24.5, top: 56, bottom: -4 };

const row = { display: "flex", alignItems: "flex-start", gap: 2, p: 1, borderRadius: 3 };

const picture = {
  position: "relative",
  ...disc(36),
  border: `1.5px solid ${tint("var(--state)", 60)}`,
  backgroundColor: tint("var(--state)", 14),
  color: "var(--state)",
  "& > svg": { fontSize: 18 },
};
