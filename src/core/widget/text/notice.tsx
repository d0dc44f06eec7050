import Card from "@mui/material/Card";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";

/** What the user has to know before they go on. */
export function Notice({ icon, children }: { icon: ReactNode; children: ReactNode }) {
  return (
    <Card role="status" sx={{ display: "flex", gap: 2, p: 2, color: "onSurfaceVariant" }}>
      {icon}
      <Typography variant="bodyMedium" sx={{ minWidth: 0, overflowWrap: "anywhere" }}>
        {children}
      </Typography>
    </Card>
  );
}
