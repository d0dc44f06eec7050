import WifiOffIcon from "@mui/icons-material/WifiOffRounded";
import WifiIcon from "@mui/icons-material/WifiRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import type { AsyncValue } from "../../../core/state/async_value.ts";
import { CodeText } from "../../../core/widget/text/code_text.tsx";
import { NoLocalNetwork } from "../data/serve_on_lan.ts";
import { QrCode } from "./qr_code.tsx";

interface Props {
  /** Of the code: the larger, the farther from the screen a phone can read it. */
  size: number;
  title?: ReactNode;
  site: AsyncValue<{ readonly url: string }>;
  texts: { readonly scan: string; readonly sameNetwork: string; readonly noNetwork: string };
  /** Why the site is of no use any more. */
  problem?: { readonly icon: ReactNode; readonly text: string } | undefined;
  /** What came of it. */
  children?: ReactNode;
}

/** Leads phones on the same network to what this device serves there. */
export function LanSiteCode({ size, title, site, texts, problem, children }: Props) {
  const t = useTranslations();
  const isOffline = site.kind === "error" && site.error instanceof NoLocalNetwork;
  const failure = site.kind === "error" && {
    icon: <WifiOffIcon />,
    text: isOffline ? texts.noNetwork : ErrorPresenter.presentShortError(t, site.error),
  };
  const shownProblem = problem ?? failure;
  const url = site.kind === "data" ? site.value.url : undefined;
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "center", gap: 2.5 }}>
      <Box sx={{ ...inSight, width: size, minHeight: size }}>
        {url && !shownProblem ? (
          <QrCode text={url} size={size} />
        ) : (
          <Box sx={{ ...placeholder, width: size, height: size }}>
            {shownProblem ? shownProblem.icon : <CircularProgress />}
          </Box>
        )}
      </Box>
      <Box sx={{ flex: "1 1 240px", display: "grid", alignContent: "center", gap: 1 }}>
        {title}
        {shownProblem ? (
          <Typography role="alert" color="error">
            {shownProblem.text}
          </Typography>
        ) : (
          <>
            <Typography variant="bodyMedium">{texts.scan}</Typography>
            <Typography variant="bodyMedium" color="textSecondary" sx={{ display: "flex", gap: 1 }}>
              <WifiIcon fontSize="small" />
              {texts.sameNetwork}
            </Typography>
            {url && <CodeText>{url.replace("http://", "")}</CodeText>}
            {children}
          </>
        )}
      </Box>
    </Box>
  );
}

/** Beside a text that is too long for the screen. */
const inSight = {
  position: { sm: "sticky" },
  top: 0,
  alignSelf: "start",
  display: "grid",
  placeItems: "center",
};

const placeholder = {
  display: "grid",
  placeItems: "center",
  borderRadius: 4,
  bgcolor: "surfaceContainerHighest",
  color: "error.main",
  "& > svg": { fontSize: 56 },
};
