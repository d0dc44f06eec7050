import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import type { ReactNode } from "react";

interface Props {
  variant?: "contained" | "outlined" | "text";
  icon: ReactNode;
  isRunning: boolean;
  disabled?: boolean;
  onClick: () => void;
  children: string;
}

/** Starts what takes a while. It keeps the focus meanwhile, so that a remote control doesn't lose its place. */
export function RunButton({ variant = "contained", icon, isRunning, disabled, onClick, children }: Props) {
  return (
    <Button
      variant={variant}
      startIcon={isRunning ? <CircularProgress size={18} color="inherit" /> : icon}
      disabled={disabled}
      aria-disabled={isRunning}
      onClick={() => !isRunning && onClick()}
    >
      {children}
    </Button>
  );
}
