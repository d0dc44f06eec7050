import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import type { ReactNode } from "react";
import { surface } from "../../../core/theme/css_colors.ts";
import { longPress } from "../../../core/widget/long_press.ts";
import type { StepStatus } from "../model/active_proxy_card_data.ts";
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

/** One step of the traffic's way. The buttons in it lie on the row, which is a button itself. */
export function StepRow(props: Props) {
  const { step, label, onTap, onLongPress, minHeight, background, picture, children, aside, trailing } = props;
  return (
    <Box
      sx={{
        ...surface(background),
        transition: "background-color 200ms",
        height: "100%",
        minHeight,
        position: "relative",
        display: "flex",
        alignItems: "center",
        "& > *": { pointerEvents: "none" },
        "& .MuiButtonBase-root": { pointerEvents: "auto" },
      }}
    >
      <ButtonBase
        aria-label={label}
        onClick={onTap}
        {...longPress(onLongPress)}
        sx={{ position: "absolute", inset: 0, "&.Mui-focusVisible": { outlineOffset: -3 } }}
      />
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
    </Box>
  );
}
