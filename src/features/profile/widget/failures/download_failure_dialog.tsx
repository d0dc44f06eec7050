import BlockedIcon from "@mui/icons-material/BlockRounded";
import RefusedIcon from "@mui/icons-material/CloudOffRounded";
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import ServerIcon from "@mui/icons-material/DnsRounded";
import DeniedIcon from "@mui/icons-material/DoNotDisturbOnRounded";
import UnknownIcon from "@mui/icons-material/ErrorOutlineRounded";
import CertificateIcon from "@mui/icons-material/GppBadRounded";
import BusyIcon from "@mui/icons-material/HourglassTopRounded";
import TooLargeIcon from "@mui/icons-material/Inventory2Rounded";
import TipIcon from "@mui/icons-material/LightbulbOutlineRounded";
import NotFoundIcon from "@mui/icons-material/LinkOffRounded";
import LockIcon from "@mui/icons-material/LockRounded";
import InsecureIcon from "@mui/icons-material/NoEncryptionGmailerrorredRounded";
import BadStatusIcon from "@mui/icons-material/ReportGmailerrorredRounded";
import TimeoutIcon from "@mui/icons-material/TimerOffRounded";
import SearchIcon from "@mui/icons-material/TravelExploreRounded";
import OfflineIcon from "@mui/icons-material/WifiOffRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import DialogActions from "@mui/material/DialogActions";
import DialogContent from "@mui/material/DialogContent";
import DialogTitle from "@mui/material/DialogTitle";
import Stack from "@mui/material/Stack";
import type SvgIcon from "@mui/material/SvgIcon";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../../core/notification/json_exporter.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import { disc } from "../../../../core/theme/disc.ts";
import { CodeText } from "../../../../core/widget/text/code_text.tsx";
import { DownloadProblem } from "../../model/download_problem.ts";
import type { ProfileDownloadFailure } from "../../model/profile_failure.ts";
import { DownloadPath } from "./download_path.tsx";
import { toneOf } from "./problem_tone.ts";
import { TechnicalDetails } from "./technical_details.tsx";

export interface DownloadFailureProps {
  /** What failed. */
  readonly title: string;
  readonly failure: ProfileDownloadFailure;
}

type Props = DownloadFailureProps & { close: Close<void> };

/** Explains why a subscription could not be downloaded, whose fault it is and what helps. */
export default function DownloadFailureDialog({ title, failure, close }: Props) {
  const t = useTranslations();
  const texts = t.errors.download;
  const { problem, statusCode, detail } = failure;
  const { title: heading, why, tips } = DownloadProblem.text(t, problem, statusCode);
  const code = DownloadProblem.code(problem, statusCode);
  const tone = toneOf[DownloadProblem.traits(problem).side];
  const Icon = icons[problem];
  const exporter = useContainer().read(jsonExporterProvider);
  const copy = () => {
    const { type, message } = failure.present(t);
    return exporter.copy("the alert", [title, type, message].join("\n\n"));
  };
  return (
    <>
      <DialogContent sx={{ pt: 3, backgroundImage: `linear-gradient(${tone.container}, transparent 160px)` }}>
        <Stack sx={{ alignItems: "center", gap: 1.5, textAlign: "center" }}>
          <Box sx={{ ...disc(72, 40), bgcolor: tone.accent, color: tone.container }}>
            <Icon />
          </Box>
          <Typography variant="labelLarge" sx={{ color: tone.onContainer }}>
            {title}
          </Typography>
          <DialogTitle sx={{ p: 0, color: "onSurface" }}>{heading}</DialogTitle>
          <Box
            role="img"
            aria-label={`${texts.errorCode}: ${code}`}
            dir="ltr"
            sx={{ ...chip, bgcolor: tone.container, color: tone.onContainer }}
          >
            ERROR {code}
          </Box>
          {why}
        </Stack>
        <Stack sx={{ gap: 2, pt: 3 }}>
          <DownloadPath {...{ problem, tone }} />
          <div>
            <Stack direction="row" sx={{ gap: 1, pb: 1, color: "primary.main" }}>
              <TipIcon />
              <Typography variant="titleSmall" component="h3" sx={{ alignSelf: "center" }}>
                {texts.whatToTry}
              </Typography>
            </Stack>
            <Stack component="ol" sx={{ gap: 1, m: 0, pl: 3 }}>
              {tips.map((tip) => (
                <li key={tip}>{tip}</li>
              ))}
            </Stack>
          </div>
          <TechnicalDetails label={texts.technicalDetails}>
            <CodeText>{[`${texts.errorCode}: ${code}`, detail].filter(Boolean).join("\n")}</CodeText>
          </TechnicalDetails>
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" startIcon={<CopyIcon />} onClick={copy} sx={{ flex: "3 1 auto", px: 2 }}>
          {texts.copyDetails}
        </Button>
        <Button variant="contained" autoFocus onClick={() => close()} sx={{ flex: "2 1 auto" }}>
          {t.common.ok}
        </Button>
      </DialogActions>
    </>
  );
}

const icons: Record<DownloadProblem, typeof SvgIcon> = {
  serverError: ServerIcon,
  notFound: NotFoundIcon,
  authRequired: LockIcon,
  denied: DeniedIcon,
  tooManyRequests: BusyIcon,
  badStatus: BadStatusIcon,
  tooLarge: TooLargeIcon,
  noInternet: OfflineIcon,
  dns: SearchIcon,
  certificate: CertificateIcon,
  reset: BlockedIcon,
  tls: InsecureIcon,
  refused: RefusedIcon,
  timeout: TimeoutIcon,
  unknown: UnknownIcon,
};

const chip = { px: 1.5, py: 0.5, borderRadius: "999px", typography: "labelLarge", fontVariantNumeric: "tabular-nums" };
