import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";

/** A word on the side, such as what happens to the user's data. */
export function Hint({ icon, children }: { icon: ReactNode; children: string }) {
  return (
    <Box sx={{ display: "flex", gap: 1, color: "onSurfaceVariant" }}>
      {icon}
      <Typography variant="bodySmall">{children}</Typography>
    </Box>
  );
}
