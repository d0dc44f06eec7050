import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";

interface Props {
  icon: ReactNode;
  isStrong?: boolean;
  children: ReactNode;
}

/** One thing that the kill switch means for the user. */
export function KillSwitchPoint({ icon, isStrong, children }: Props) {
  return (
    <Box sx={{ display: "flex", gap: 1.5, "& > svg": { flex: "none", fontSize: 20 } }}>
      {icon}
      <Typography
        variant="bodyMedium"
        color={isStrong ? "textPrimary" : undefined}
        sx={{ fontWeight: isStrong ? 600 : undefined }}
      >
        {children}
      </Typography>
    </Box>
  );
}
