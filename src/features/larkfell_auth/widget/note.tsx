import Typography from "@mui/material/Typography";

/** In Japanese, and on a line of its own in Chinese. */
export function Note({ children }: { children: string }) {
  return (
    <Typography
      variant="bodySmall"
      color="textSecondary"
      align="center"
      dir="ltr"
      sx={{ px: 2, whiteSpace: "pre-line", textWrap: "balance" }}
    >
      {children}
    </Typography>
  );
}
