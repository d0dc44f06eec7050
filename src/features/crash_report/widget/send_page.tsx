import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { type ReportSubject, reportProvider } from "../notifier/report_notifier.ts";
import { DestinationPicker } from "./destination_picker.tsx";
import { ReportCard } from "./report_card.tsx";
import { SendSteps } from "./send_steps.tsx";
import { UploadStep } from "./upload_step.tsx";

/** The ready report, and the ways on which it gets to somebody. */
export function SendPage({ subject }: { subject: ReportSubject }) {
  const t = useTranslations().dialogs.crashReport;
  const state = useWatch(reportProvider(subject));
  const report = useWatch(reportProvider(subject).notifier);
  const { bundle, channel, upload } = state;
  return (
    <Box sx={{ display: "grid", gap: 2 }}>
      <ReportCard bundle={bundle} />
      <Typography variant="titleSmall" component="h3" id="destinations">
        {t.chooseHow}
      </Typography>
      <DestinationPicker
        selected={channel}
        onSelect={upload === "sending" || upload === "sent" ? undefined : (chosen) => report.choose(chosen)}
      />
      <AnimatedSwitch id={channel} duration={280} align="start stretch">
        {channel === "korvane" ? (
          <UploadStep upload={upload} isReady={typeof bundle !== "string"} onSend={() => report.upload()} />
        ) : (
          <SendSteps state={state} report={report} />
        )}
      </AnimatedSwitch>
    </Box>
  );
}
