import Box from "@mui/material/Box";
import TextField from "@mui/material/TextField";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { TraceSessionBanner } from "../../log/widget/trace_session_banner.tsx";
import { reportDraftProvider } from "../notifier/report_draft_notifier.ts";
import { type ReportSubject, reportProvider } from "../notifier/report_notifier.ts";
import { CrashBox } from "./crash_box.tsx";

/** Where the user tells what happened; every letter is kept. */
export function WritePage({ subject }: { subject: ReportSubject }) {
  const t = useTranslations().dialogs.crashReport;
  const crash = useWatch(reportProvider(subject), (report) => report.crash);
  const draft = useWatch(reportDraftProvider.notifier);
  const tracedUntil = useWatch(traceSessionProvider);
  const session = useWatch(traceSessionProvider.notifier);
  const isAboutCrash = subject === "crash";
  return (
    <Box sx={{ display: "grid", gap: 2 }}>
      {!isAboutCrash && tracedUntil && <TraceSessionBanner until={tracedUntil} onStop={() => session.stop()} />}
      {isAboutCrash ? t.msg : t.problemMsg}
      {crash?.excerpt && <CrashBox excerpt={crash.excerpt} />}
      <TextField
        multiline
        minRows={3}
        maxRows={6}
        label={t.description}
        placeholder={t.descriptionHint}
        value={useWatch(reportDraftProvider)}
        onChange={(event) => draft.update(event.target.value)}
        slotProps={{ inputLabel: { sx: wholeLabel }, htmlInput: { maxLength: 2000, dir: "auto" } }}
      />
    </Box>
  );
}

/** In large text it takes two lines, until the field is written in. */
const wholeLabel = { "&[data-shrink=false]": { whiteSpace: "normal" } };
