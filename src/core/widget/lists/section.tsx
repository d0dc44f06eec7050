import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { type ReactNode, useId } from "react";
import { color, surface } from "../../theme/css_colors.ts";

interface Props {
  title?: string;
  /** For rows of which one is chosen. */
  role?: "radiogroup";
  children: ReactNode;
}

/** Rows that belong together, as one card with fine gaps, under their heading. */
export function Section({ title, role, children }: Props) {
  const id = useId();
  return (
    <Box component={role ? "div" : "section"} role={role} aria-labelledby={title && id} sx={{ pt: 1 }}>
      {title && (
        <Typography id={id} variant="titleSmall" component="h2" color="primary" sx={{ px: 2, pt: 2, pb: 1 }}>
          {title}
        </Typography>
      )}
      <Box sx={rows}>{children}</Box>
    </Box>
  );
}

const rows = {
  display: "grid",
  gap: "2px",
  "&& > *": { borderRadius: 1 },
  "&& > :not(.Mui-selected)": surface(color.card),
  "&& > :first-of-type": { borderStartStartRadius: 20, borderStartEndRadius: 20 },
  "&& > :last-of-type": { borderEndStartRadius: 20, borderEndEndRadius: 20 },
};
