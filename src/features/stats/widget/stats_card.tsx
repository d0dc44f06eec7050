import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";

interface Stat {
  readonly icon: ReactNode;
  readonly label: string;
  readonly value: string;
}

/** A few figures under a title. */
export function StatsCard({ title, stats }: { title: string; stats: readonly Stat[] }) {
  return (
    <Box component="section" aria-label={title}>
      <Typography variant="labelMedium" color="textSecondary">
        {title}
      </Typography>
      <Box component="dl" sx={{ m: 0, mt: 0.5, display: "grid", gap: 0.25, typography: "bodySmall" }}>
        {stats.map(({ icon, label, value }) => (
          <Box key={label} sx={{ display: "flex", flexWrap: "wrap", columnGap: 1, justifyContent: "space-between" }}>
            <Box component="dt" sx={{ display: "flex", alignItems: "center", gap: 0.5, "& > svg": { fontSize: 14 } }}>
              {icon}
              {label}
            </Box>
            <Box component="dd" sx={{ m: 0, fontVariantNumeric: "tabular-nums" }}>
              <bdi>{value}</bdi>
            </Box>
          </Box>
        ))}
      </Box>
    </Box>
  );
}
