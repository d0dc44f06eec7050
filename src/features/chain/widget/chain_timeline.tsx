import LanIcon from "@mui/icons-material/LanRounded";
import PhoneIcon from "@mui/icons-material/PhoneAndroidRounded";
import WifiIcon from "@mui/icons-material/WifiRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color } from "../../../core/theme/css_colors.ts";
import { Section } from "../../../core/widget/lists/section.tsx";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { ChainModeButton } from "./chain_mode_button.tsx";
import { ChainTypeIcon } from "./chain_type_icon.tsx";
import { useChainHop } from "./use_chain_hop.ts";

interface Props {
  /** What the traffic passes through here. */
  level: "app" | "mainProfile" | "filtering" | ChainType;
  /** The level's options, as rows. */
  children?: ReactNode;
}

/** One level on the traffic's way from the app to the internet, with an arrow to the next one. */
export function ChainTimeline({ level, children }: Props) {
  const { levels } = useTranslations().pages.settings.chain;
  const message = level !== "mainProfile" && levels[level].msg;
  return (
    <Box component="section" aria-label={levels[level].title}>
      <Header level={level} />
      <Box sx={{ display: "flex", gap: 1.5, pl: 1 }}>
        <Arrow hasHead={level !== "filtering"} />
        <Box sx={{ flexGrow: 1, minWidth: 0, pb: 2 }}>
          {message && (
            <Typography variant="bodyMedium" color="textSecondary" sx={{ px: 2, pt: 1 }}>
              {message}
            </Typography>
          )}
          {children && <Section>{children}</Section>}
        </Box>
      </Box>
    </Box>
  );
}

function Header({ level }: Pick<Props, "level">) {
  const { levels, finalIp } = useTranslations().pages.settings.chain;
  const last = useWatch(ConfigOptions.chainStatus, (status) =>
    status === "extraSecurity" ? "extraSecurity" : "mainProfile",
  );
  const isHop = level === "extraSecurity" || level === "unblocker";
  return (
    <Box sx={bar} style={{ paddingInlineEnd: isHop ? 4 : 16 }}>
      {isHop ? <HopIcon type={level} /> : icons[level]}
      <Typography variant="titleMedium" component="h2" sx={{ flex: 1, minWidth: "min-content", ml: 1 }}>
        {levels[level].title}
      </Typography>
      <Typography
        variant="labelMedium"
        aria-hidden={level !== last}
        sx={{ color: "success.main", opacity: Number(level === last), transition: "opacity 500ms linear" }}
      >
        {finalIp}
      </Typography>
      {isHop && <ChainModeButton type={level} />}
    </Box>
  );
}

function HopIcon({ type }: { type: ChainType }) {
  return <ChainTypeIcon type={type} {...useChainHop(type)} />;
}

const icons = { app: <PhoneIcon />, mainProfile: <LanIcon />, filtering: <WifiIcon /> };

const bar = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  justifyContent: "end",
  columnGap: 1,
  minHeight: 40,
  py: 0.5,
  pl: 0.5,
  borderRadius: "20px",
  bgcolor: "surfaceContainerHighest",
  "& > svg": { width: 22, fontSize: 20, color: "onSurfaceVariant" },
};

function Arrow({ hasHead }: { hasHead: boolean }) {
  return (
    <Box sx={arrow}>
      {hasHead && (
        <svg width={12} height={9} fill="none" stroke="currentcolor" strokeWidth={2} strokeLinejoin="round" aria-hidden>
          <path d="M0 0l6 8l6 -8" />
        </svg>
      )}
    </Box>
  );
}

const arrow = {
  position: "relative",
  flex: "none",
  width: 12,
  color: color.onSurface,
  "&::before": { content: '""', position: "absolute", insetBlock: "0 1px", left: 5, width: 2, bgcolor: "currentcolor" },
  "& > svg": { position: "absolute", bottom: 0, overflow: "visible" },
};
