/*
 * Shows a pill such as "5 / 30", always left to right so that the numbers don't swap in
 * right-to-left languages; `kept` may be text, as the dialog passes "?" for a number not known
 * yet.
 */
import Box from "@mui/material/Box";

/** How many of how many. */
export function KeepTopCountPill({ kept, total }: { kept: number | string; total: number }) {
  return (
    <Box
      dir="ltr"
      sx={{
        flex: "none",
        px: 1.25,
        py: 0.5,
        borderRadius: 3,
        typography: "labelLarge",
        fontVariantNumeric: "tabular-nums",
        bgcolor: "primaryContainer",
        color: "onPrimaryContainer",
      }}
    >
      <b>{kept}</b> / {total}
    </Box>
  );
}
