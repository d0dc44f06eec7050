import ArrowIcon from "@mui/icons-material/ArrowDropDownRounded";
import Chip from "@mui/material/Chip";
import type { ReactElement, ReactNode } from "react";

export interface FactProps {
  icon?: ReactElement | undefined;
  /** Where pictures stand in place of a text. */
  label?: string;
  /** Whether it tells of a choice, not of what holds without one. */
  isOn?: boolean;
  isWarning?: boolean;
  isOpen?: boolean;
  onTap: () => void;
  children: ReactNode;
}

/** Names what is chosen, and opens what changes it. */
export function Fact({ icon, label, isOn, isWarning, isOpen, onTap, children }: FactProps) {
  return (
    <Chip
      aria-label={label}
      aria-haspopup="dialog"
      aria-expanded={isOpen}
      variant={isOn ? "filled" : "outlined"}
      icon={icon}
      label={
        <>
          {children}
          <ArrowIcon fontSize="small" />
        </>
      }
      onClick={onTap}
      sx={{
        maxWidth: "100%",
        "& .MuiChip-label": { display: "flex", flexWrap: "wrap", alignItems: "center", gap: 0.5, pr: 1, py: 0.5 },
        ...(isWarning && { "&&, &&:hover": { bgcolor: "warningContainer", color: "onWarningContainer" } }),
      }}
    />
  );
}
