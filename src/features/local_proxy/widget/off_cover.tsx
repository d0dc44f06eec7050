import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import type { ReactNode } from "react";

interface Props {
  isOn: boolean;
  turnOn: () => void;
  /** Of the button that turns it on. */
  label: string;
  children: ReactNode;
}

/** While a proxy's port is closed, nobody needs its address: the user has to open it first. */
export function OffCover({ isOn, turnOn, label, children }: Props) {
  return (
    <Box sx={{ display: "grid", "& > *": { gridArea: "1 / 1" } }}>
      <Box inert={!isOn} sx={{ display: "grid", gap: 2, opacity: isOn ? 1 : 0.25, transition: "opacity 200ms" }}>
        {children}
      </Box>
      {!isOn && (
        <Button variant="contained" startIcon={<PowerIcon />} onClick={turnOn} sx={{ m: "auto" }}>
          {label}
        </Button>
      )}
    </Box>
  );
}
