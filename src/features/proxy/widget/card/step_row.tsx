import Box from "@mui/material/Box";
import type { ReactNode } from "react";
import { surface } from "../../../../core/theme/css_colors.ts";
import { TapRow } from "../../../../core/widget/lists/tap_row.tsx";
import type { StepStatus } from "../../model/active_proxy_card_data.ts";
import { StepBadge } from "./step_badge.tsx";

interface Props {
  step: StepStatus;
  /** Of the row as a button. */
  label: string;
  onTap: () => void;
  onLongPress?: () => void;
  minHeight: number;
  background: string;
  /** The badge of the step lies on its corner. */
  picture: ReactNode;
  children: ReactNode;
  /** Stands beside the text, or below it where the text needs the room. */
  aside: ReactNode;
  trailing?: ReactNode;
}

/** One step of the traffic's way. */
export function StepRow(props: Props) {
  const { step, label, onTap, onLongPress, minHeight, background, picture, children, aside, trailing } = props;
  return (
    <TapRow
      label={label}
      onTap={onTap}
      onLongPress={onLongPress}
      sx={{ ...surface(background), transition: "background-color 200ms", height: "100%", minHeight }}
    >
      <Box sx={{ flex: "none", width: 56, display: "grid", placeItems: "center", "& > *": { gridArea: "1 / 1" } }}>
        {picture}
        <Box sx={{ position: "relative", placeSelf: "start end", m: "-3px 7px" }}>
          <StepBadge step={step} />
        </Box>
      </Box>
      <Box sx={{ flexGrow: 1, minWidth: 0, py: 1, display: "flex", flexWrap: "wrap", alignItems: "center", gap: 1 }}>
        <Box sx={{ flex: "1 1 5rem", minWidth: 0 }}>{children}</Box>
        {aside}
      </Box>
      {trailing}
    </TapRow>
  );
}
