import Box from "@mui/material/Box";
import type { ReactNode } from "react";

/** What a machine wrote: it reads from left to right in every language, and can be selected. */
export function CodeText({ children }: { children: ReactNode }) {
  return (
    <Box
      dir="ltr"
      data-selectable
      tabIndex={0}
      sx={{
        maxHeight: 220,
        p: 1.5,
        overflowY: "auto",
        borderRadius: 2,
        bgcolor: "surfaceContainerHighest",
        color: "onSurfaceVariant",
        typography: "bodySmall",
        fontFamily: "monospace",
        whiteSpace: "pre-wrap",
        overflowWrap: "anywhere",
      }}
    >
      {children}
    </Box>
  );
}
