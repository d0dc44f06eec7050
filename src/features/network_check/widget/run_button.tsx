import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import type { ReactNode } from "react";

interface Props {
  icon: ReactNode;
  isRunning: boolean;
  disabled: boolean;
  onClick: () => void;
  children: string;
}

/** Starts what takes a while. It keeps the focus meanwhile, so that a remote control doesn't lose its place. */
export function RunButton({ icon, isRunning, disabled, onClick, children }: Props) {
  return (
    <Button
      variant="contained"
      startIcon={isRunning ? <CircularProgress size={18} color="inherit" /> : icon}
      disabled={disabled}
      aria-disabled={isRunning}
      onClick={() => !isRunning && onClick()}
    >
      {children}
    </Button>
  );
}
