import Box from "@mui/material/Box";
import { StatusPill } from "../../../core/widget/status_pill.tsx";

const most = 6;

/** The first of many short texts, and how many more there are. */
export function SettingDetailChips({ texts }: { texts: readonly string[] }) {
  const more = texts.length - most;
  return (
    <Box component="span" sx={chips}>
      {[...new Set(texts.slice(0, most))].map((text) => (
        <StatusPill key={text} tone="neutral">
          {text}
        </StatusPill>
      ))}
      {more > 0 && <StatusPill tone="neutral">+{more}</StatusPill>}
    </Box>
  );
}

const chips = {
  display: "flex",
  flexWrap: "wrap",
  gap: 0.5,
  pt: 0.5,
  "&& > *": { flex: "0 1 auto", minWidth: 0, borderRadius: 3, overflowWrap: "anywhere" },
};
