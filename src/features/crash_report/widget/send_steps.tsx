import LockOpenIcon from "@mui/icons-material/LockOpenOutlined";
import LockIcon from "@mui/icons-material/LockOutlined";
import MailIcon from "@mui/icons-material/MailOutlineRounded";
import OpenInNewIcon from "@mui/icons-material/OpenInNewRounded";
import SendIcon from "@mui/icons-material/SendRounded";
import ShareIcon from "@mui/icons-material/ShareRounded";
import VerifiedUserIcon from "@mui/icons-material/VerifiedUserOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { Hint } from "../../../core/widget/text/hint.tsx";
import { TimelineStep } from "../../log/widget/timeline_step.tsx";
import type { ReportNotifier, ReportState } from "../notifier/report_notifier.ts";
import { FileChip } from "./file_chip.tsx";

interface Props {
  state: ReportState;
  report: ReportNotifier;
}

/** What the user does with the file: keep it, or hand it over in the app of their choice. */
export function SendSteps({ state: { bundle, channel, isSaved, opened }, report }: Props) {
  const t = useTranslations();
  const { steps, localOnlyMsg } = t.dialogs.crashReport;
  const file = typeof bundle === "string" ? undefined : bundle;
  const isOpened = opened.includes(channel);
  const way = channel === "local" || channel === "korvane" ? undefined : waysOf(t)[channel];
  return (
    <Box sx={{ display: "grid", gap: 2 }}>
      {way?.privacy && <Hint icon={<LockIcon fontSize="small" />}>{way.privacy}</Hint>}
      {!way && <Hint icon={<VerifiedUserIcon fontSize="small" />}>{localOnlyMsg}</Hint>}
      <Box component="ol" sx={list}>
        <TimelineStep
          number={1}
          state={isSaved ? "done" : file ? "active" : "waiting"}
          title={steps.save}
          subtitle={steps.saveMobileMsg}
          isLast={!way}
          action={
            <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1 }}>
              <Button
                variant={file && !isSaved ? "contained" : "outlined"}
                startIcon={!way && file?.encrypted ? <LockIcon /> : <ShareIcon />}
                disabled={!file}
                onClick={() => report.save()}
              >
                {t.common.share}
              </Button>
              {!way && file?.encrypted && (
                <Button variant="outlined" startIcon={<LockOpenIcon />} onClick={() => report.saveUnencrypted()}>
                  {steps.saveUnencryptedCopy}
                </Button>
              )}
            </Box>
          }
        />
        {way && (
          <>
            <TimelineStep
              number={2}
              state={isOpened ? "done" : isSaved ? "active" : "waiting"}
              title={way.open}
              subtitle={way.openHow}
              action={
                <Button
                  variant={isSaved && !isOpened ? "contained" : "outlined"}
                  startIcon={way.icon}
                  disabled={!isSaved}
                  onClick={() => report.open()}
                >
                  {way.openButton}
                </Button>
              }
            />
            <TimelineStep
              number={3}
              state={isSaved && isOpened ? "active" : "waiting"}
              title={way.attach}
              subtitle={way.attachHow}
              isLast
              action={file && <FileChip path={file.path} />}
            />
          </>
        )}
      </Box>
    </Box>
  );
}

/** A remote control that comes to a button sees what lies around it. */
const list = { m: 0, p: 0, listStyle: "none", "& button": { scrollMarginBlock: "9em" } };

/** Keeps its direction in every language. */
const isolated = (name: string) => `\u2066${name}\u2069`;

const waysOf = ({ dialogs }: Translations) => {
  const { steps } = dialogs.crashReport;
  return {
    telegram: {
      privacy: steps.telegramPrivate,
      icon: <SendIcon data-directed />,
      open: steps.openBot,
      openHow: isolated(`@${new URL(webAddresses.reportBot).pathname.slice(1)}`),
      openButton: steps.openBotButton,
      attach: steps.attachInChat,
      attachHow: steps.attachHow,
    },
    email: {
      privacy: steps.emailPrivate,
      icon: <MailIcon />,
      open: steps.openMail,
      openHow: steps.openMailMsg({ address: isolated(webAddresses.supportMail) }),
      openButton: steps.openMailButton,
      attach: steps.attachSend,
      attachHow: steps.attachHow,
    },
    github: {
      privacy: undefined, // everybody can read it
      icon: <OpenInNewIcon data-directed />,
      open: steps.openGithub,
      openHow: steps.openGithubMsg,
      openButton: steps.openGithubButton,
      attach: steps.dropInIssue,
      attachHow: steps.dropInIssueHow,
    },
  };
};
