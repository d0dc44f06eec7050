import { keyframes } from "@emotion/react";
import ForwardIcon from "@mui/icons-material/ArrowForwardRounded";
import BugIcon from "@mui/icons-material/BugReportRounded";
import FeedbackIcon from "@mui/icons-material/FeedbackOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { Fragment, useRef } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { type ReportSubject, reportProvider } from "../notifier/report_notifier.ts";
import { SendPage } from "./send_page.tsx";
import { TraceActions, TracePage } from "./trace_page.tsx";
import { WritePage } from "./write_page.tsx";

interface Props {
  subject: ReportSubject;
  close: Close<void>;
}

/** Leads the user from what happened to a report that somebody gets. */
export default function ReportDialog({ subject, close }: Props) {
  const { common, dialogs } = useTranslations();
  const t = dialogs.crashReport;
  const { page, upload } = useWatch(reportProvider(subject));
  const report = useWatch(reportProvider(subject).notifier);
  const isAboutCrash = subject === "crash";
  const content = useRef<HTMLDivElement>(null);
  const prepare = () => {
    content.current?.scrollIntoView(); // the next page begins with how far the report is
    void report.prepare();
  };
  const pages = {
    trace: {
      content: <TracePage close={() => close()} />,
      actions: <TraceActions onSkip={() => report.write()} close={() => close()} />,
    },
    write: {
      content: <WritePage subject={subject} />,
      actions: (
        <>
          <Button onClick={() => close()}>{isAboutCrash ? common.later : common.cancel}</Button>
          <Button variant="contained" autoFocus endIcon={<ForwardIcon data-directed />} onClick={prepare}>
            {common.kContinue}
          </Button>
        </>
      ),
    },
    send: {
      content: <SendPage subject={subject} />,
      actions: (
        <>
          {upload !== "sent" && <Button onClick={() => report.write()}>{t.back}</Button>}
          <Button variant="tonal" onClick={() => close()}>
            {common.done}
          </Button>
        </>
      ),
    },
  };
  return (
    <AlertDialog
      icon={isAboutCrash ? <BugIcon /> : <FeedbackIcon />}
      title={isAboutCrash ? t.title : t.problemTitle}
      actions={<Fragment key={page}>{pages[page].actions}</Fragment>}
    >
      <Box ref={content} sx={{ width: 480, maxWidth: "100%" }}>
        <AnimatedSwitch id={page} duration={280} enter={rise} align="start stretch">
          {pages[page].content}
        </AnimatedSwitch>
      </Box>
    </AlertDialog>
  );
}

const rise = keyframes({ from: { opacity: 0, transform: "translateY(4%)" } });
