import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";

/** Something to know, or with a label a value. */
export function TipRow({ icon, label, children }: { icon: ReactNode; label?: string; children: string }) {
  return (
    <Box sx={{ display: "flex", gap: 1.25, "& > svg": { flex: "none", fontSize: 20, color: "primary.main" } }}>
      {icon}
      <Box sx={{ minWidth: 0 }}>
        {label && (
          <Typography variant="labelMedium" color="textSecondary" component="div">
            {label}
          </Typography>
        )}
        <Typography variant="bodyMedium" data-selectable={label ? true : undefined} sx={{ overflowWrap: "anywhere" }}>
          {label ? <bdi>{children}</bdi> : children}
        </Typography>
      </Box>
    </Box>
  );
}
