import Typography from "@mui/material/Typography";

/** Within a card's details. */
export function SubHeading({ children }: { children: string }) {
  return (
    <Typography variant="labelLarge" component="h3" color="textSecondary" sx={{ pt: 0.5 }}>
      {children}
    </Typography>
  );
}
