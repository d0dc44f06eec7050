/*
 * Shows the number of proxies that answer and, once there are some, of those that failed.
 * `TestTally` picks the colours and labels, and `Entry` draws them. The working count stays
 * visible at 0, whereas a failed count of 0 is left out.
 */
import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";

/** How the tests have gone so far. */
export function TestTally({ answering, failed }: { answering: number; failed: number }) {
  const { working, failing } = useTranslations().pages.proxies.keepTop;
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", columnGap: 1.75, rowGap: 0.5, typography: "bodyMedium" }}>
      <Entry color="success.main" count={answering} label={working} />
      {failed > 0 && <Entry color="error.main" count={failed} label={failing} />}
    </Box>
  );
}

/**
 * The colour goes to the dot and the number, not to the label. Digits of equal width keep the
 * label from shifting as the count runs up.
 */
function Entry({ color, count, label }: { color: string; count: number; label: string }) {
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 0.75, color: "text.secondary" }}>
      <Box sx={{ width: 8, height: 8, borderRadius: "50%", bgcolor: color }} />
      <Box component="b" sx={{ color, fontVariantNumeric: "tabular-nums" }}>
        {count}
      </Box>
      {label}
    </Box>
  );
}
