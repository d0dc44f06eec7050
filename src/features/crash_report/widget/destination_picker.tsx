import SparkleIcon from "@mui/icons-material/AutoAwesomeRounded";
import UploadIcon from "@mui/icons-material/CloudUploadOutlined";
import CodeIcon from "@mui/icons-material/CodeRounded";
import DevicesIcon from "@mui/icons-material/DevicesRounded";
import MailIcon from "@mui/icons-material/MailOutlineRounded";
import SendIcon from "@mui/icons-material/SendRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import { useEffect, useRef } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { diagnosticsSenderProvider } from "../data/diagnostics_sender.ts";
import type { ReportChannel } from "../notifier/report_notifier.ts";

interface Props {
  selected: ReportChannel;
  /** None while the choice is settled. */
  onSelect: ((channel: ReportChannel) => void) | undefined;
}

/** The ways out for a report. */
export function DestinationPicker({ selected, onSelect }: Props) {
  const { common, dialogs } = useTranslations();
  const t = dialogs.crashReport;
  const chosen = useRef<HTMLButtonElement>(null);
  useEffect(() => chosen.current?.focus({ preventScroll: true }), []);
  const canUpload = useWatch(diagnosticsSenderProvider).isAvailable;
  const options = [
    { channel: "telegram", Icon: SendIcon, label: "Telegram" },
    ...(canUpload ? [{ channel: "korvane", Icon: UploadIcon, label: common.appTitle } as const] : []),
    { channel: "email", Icon: MailIcon, label: t.email },
    { channel: "github", Icon: CodeIcon, label: "GitHub" },
    { channel: "local", Icon: DevicesIcon, label: t.localOnly },
  ] as const;
  return (
    <Box role="group" aria-labelledby="destinations" sx={grid}>
      {options.map(({ channel, Icon, label }) => (
        <ButtonBase
          key={channel}
          ref={channel === selected ? chosen : undefined}
          aria-pressed={channel === selected}
          disabled={!onSelect}
          onClick={() => onSelect?.(channel)}
          sx={tile}
        >
          {channel === "telegram" && (
            <Box component="span" sx={badgePlace}>
              <Box component="span" sx={badge}>
                <SparkleIcon sx={{ fontSize: "inherit" }} />
                {t.recommended}
              </Box>
            </Box>
          )}
          <Icon data-directed={channel === "telegram" || undefined} />
          {label}
        </ButtonBase>
      ))}
    </Box>
  );
}

/** Fewer stand side by side when the text is large. */
const grid = {
  display: "grid",
  gridTemplateColumns: "repeat(auto-fit, minmax(5em, 1fr))",
  gap: 1.25,
  pt: "0.6em",
  typography: "labelLarge",
};

const tile = {
  flexDirection: "column",
  gap: 0.5,
  minHeight: 72,
  px: 0.5,
  py: "0.9em",
  borderRadius: 4,
  typography: "labelLarge",
  textAlign: "center",
  bgcolor: "surfaceContainerLow",
  color: "onSurfaceVariant",
  boxShadow: "inset 0 0 0 1px var(--md-palette-outlineVariant)",
  transition: "background-color 280ms, box-shadow 280ms, opacity 280ms",
  "&.Mui-disabled": { opacity: 0.45 },
  "&[aria-pressed=true]": {
    opacity: 1,
    bgcolor: "primaryContainer",
    color: "onPrimaryContainer",
    boxShadow: "inset 0 0 0 2px var(--md-palette-primary-main)",
  },
};

/** On the upper edge; the badge may be wider than the tile. */
const badgePlace = {
  position: "absolute",
  insetInline: -40,
  top: 0,
  height: 0,
  display: "grid",
  placeContent: "center",
};
const badge = {
  display: "flex",
  alignItems: "center",
  gap: 0.5,
  px: 1,
  borderRadius: 4,
  typography: "labelSmall",
  bgcolor: "primary.main",
  color: "primary.contrastText",
};
