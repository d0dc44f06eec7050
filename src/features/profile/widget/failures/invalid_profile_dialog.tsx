import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import TipIcon from "@mui/icons-material/LightbulbOutlineRounded";
import Button from "@mui/material/Button";
import Stack from "@mui/material/Stack";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../../core/notification/json_exporter.ts";
import { CopyableAlert } from "../../../../core/router/dialog/copyable_alert.tsx";
import type { Close } from "../../../../core/router/overlays.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import { CodeText } from "../../../../core/widget/text/code_text.tsx";
import { type ReceivedSubscription, shownBytes } from "../../model/received_subscription.ts";
import { TechnicalDetails } from "./technical_details.tsx";

export interface InvalidProfileProps {
  /** What failed. */
  readonly title: string;
  /** The core's words. */
  readonly message?: string | undefined;
  readonly received: ReceivedSubscription;
}

type Props = InvalidProfileProps & { close: Close<void> };

/** Shows what came in place of a subscription. */
export default function InvalidProfileDialog({ title, message, received, close }: Props) {
  const { errors } = useTranslations();
  const texts = errors.profiles.content;
  const { title: heading, why } = texts[received.kind === "other" ? "unreadable" : received.kind];
  const headers = received.headerLines || texts.noHeaders;
  const exporter = useContainer().read(jsonExporterProvider);
  const copyReceived = () =>
    exporter.copy("the content", [texts.headers, headers, "", texts.body, received.text].join("\n"));
  return (
    <CopyableAlert title={title} text={[title, heading, why, message].filter(Boolean).join("\n\n")} close={close}>
      <Stack sx={{ gap: 2 }}>
        <div>
          <Typography variant="titleMedium" component="h3" color="textPrimary">
            {heading}
          </Typography>
          {why}
        </div>
        {texts.tips.map((tip) => (
          <Stack key={tip} direction="row" sx={{ gap: 1.5 }}>
            <TipIcon color="primary" />
            {tip}
          </Stack>
        ))}
        {message && <Labelled label={texts.reason}>{message}</Labelled>}
        <TechnicalDetails label={errors.download.details}>
          <Stack sx={{ gap: 2, pt: 1 }}>
            <Typography variant="titleSmall" component="h3">
              {texts.received}
            </Typography>
            <Labelled label={texts.headers}>{headers}</Labelled>
            <Labelled
              label={texts.body}
              note={
                received.size > shownBytes ? texts.truncated({ shown: shownBytes, total: received.size }) : undefined
              }
            >
              {received.text}
            </Labelled>
            <Button startIcon={<CopyIcon />} onClick={copyReceived}>
              {texts.copy}
            </Button>
          </Stack>
        </TechnicalDetails>
      </Stack>
    </CopyableAlert>
  );
}

function Labelled({ label, note, children }: { label: string; note?: string | undefined; children: string }) {
  return (
    <section>
      <Typography variant="labelLarge" component="h4" color="primary" sx={{ pb: 0.5 }}>
        {label}
      </Typography>
      {note && (
        <Typography variant="bodySmall" sx={{ pb: 0.5 }}>
          {note}
        </Typography>
      )}
      <CodeText>{children}</CodeText>
    </section>
  );
}
