import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { cutAfter } from "../../../core/theme/cut_after.ts";
import { CodeText } from "../../../core/widget/text/code_text.tsx";
import type { CrashExcerpt } from "../data/crash_records.ts";

/** What crashed, and on demand the details. */
export function CrashBox({ excerpt: { title, text } }: { excerpt: CrashExcerpt }) {
  const { common } = useTranslations();
  const [isExpanded, setExpanded] = useState(false);
  const details = text.trimStart().startsWith(title) ? text.trimStart().slice(title.length) : text;
  return (
    <Box sx={{ display: "grid", borderRadius: 2, bgcolor: "surfaceContainerHighest" }}>
      <Box dir="ltr" data-selectable sx={[heading, !isExpanded && cutAfter(2)]}>
        {title}
      </Box>
      {isExpanded && <CodeText>{details.trimStart()}</CodeText>}
      <Button aria-expanded={isExpanded} onClick={() => setExpanded(!isExpanded)} sx={{ justifySelf: "end" }}>
        {isExpanded ? common.showLess : common.showMore}
      </Button>
    </Box>
  );
}

const heading = {
  mx: 1.5,
  mt: 1.5,
  typography: "bodySmall",
  fontFamily: "monospace",
  fontWeight: 600,
  color: "error.main",
};
