import InfoIcon from "@mui/icons-material/InfoOutlined";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";

/** What there is to know about a page as a whole, below its rows. */
export function PageNotes({ notes }: { notes: readonly string[] }) {
  return (
    <Box sx={{ display: "grid", justifyItems: "start", gap: 1.5, px: 2, pt: 3, color: "onSurfaceVariant" }}>
      <InfoIcon />
      {notes.map((note) => (
        <Typography key={note} variant="bodyMedium">
          {note}
        </Typography>
      ))}
    </Box>
  );
}
