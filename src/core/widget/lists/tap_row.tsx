import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import type { KeyboardEventHandler, ReactNode } from "react";
import { longPress } from "../focus/long_press.ts";

interface Props {
  /** Of the row as a button. */
  label: string;
  /** Whether it is the chosen one of several. */
  isSelected?: boolean;
  onTap: () => void;
  onLongPress?: (() => void) | undefined;
  /** Comes before the arrow keys move the focus away. */
  onKeyDown?: KeyboardEventHandler;
  sx: object;
  children: ReactNode;
}

/** A row that can be tapped, and on it whatever else can: a button can't lie inside another one. */
export function TapRow({ label, isSelected, onTap, onLongPress, onKeyDown, sx, children }: Props) {
  return (
    <Box sx={{ ...row, ...sx }}>
      <ButtonBase
        aria-label={label}
        aria-pressed={isSelected}
        onClick={onTap}
        {...longPress(onLongPress)}
        onKeyDownCapture={onKeyDown}
        sx={{ position: "absolute", inset: 0, borderRadius: "inherit", "&.Mui-focusVisible": { outlineOffset: -3 } }}
      />
      {children}
    </Box>
  );
}

const row = {
  position: "relative",
  display: "flex",
  alignItems: "center",
  "& > *": { pointerEvents: "none" },
  "& .MuiButtonBase-root": { pointerEvents: "auto" },
};
