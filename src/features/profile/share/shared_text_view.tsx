/*
 * Shows the text that goes out as a QR code, a short preview and its measures, followed by the
 * ways to share it. A missing result appears as a skeleton, a failed one as an error line. While
 * `isBusy` is set, the last good result keeps its place but is pale and inert and its code is
 * hidden, so the layout holds and nothing outdated is taken along. The disguise matters only where
 * a text of invisible characters needs other treatment.
 */
import SparklesIcon from "@mui/icons-material/AutoAwesomeRounded";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import OpenIcon from "@mui/icons-material/OpenInFullRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import LinearProgress from "@mui/material/LinearProgress";
import Typography from "@mui/material/Typography";
import { type ReactNode, useCallback, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { color, surface, tint } from "../../../core/theme/css_colors.ts";
import { cutText } from "../../../core/utils/text/cut_text.ts";
import { Skeleton } from "../../../core/widget/motion/skeleton.tsx";
import { StatusPill } from "../../../core/widget/status_pill.tsx";
import { QrCode } from "../../common/widget/qr_code.tsx";
import type { SharedText, ShareResult } from "./share_maker.ts";
import { ShareWays } from "./share_ways.tsx";
import type { Disguise } from "./stealth_options.ts";

/** Lower windows leave less room for the ways to share. */
const qrSize = () => Math.min(208, Math.max(160, 0.28 * window.innerHeight));

interface Props {
  /**
   * Ends up in the name of a shared or saved file.
   */
  name: string;
  /** None until it is there for the first time. */
  shared: ShareResult["shared"] | undefined;
  /**
   * Only `zwc` makes a difference here: the preview and the SMS count treat its text as invisible.
   */
  method: Disguise | undefined;
  /** Whether the user has changed something since; the text must not go out as it was. */
  isBusy: boolean;
}

/** What goes out, and the ways that it can take. */
export function SharedTextView({ name, shared, method, isBusy }: Props) {
  const t = useTranslations().pages.profiles.share.mode;
  return (
    <ResultCard isBusy={isBusy}>
      <Typography variant="titleSmall" component="h3" color="textPrimary" sx={heading}>
        <SparklesIcon color="primary" sx={{ fontSize: 16 }} />
        {t.result}
      </Typography>
      {shared?.ok === false && <ErrorLine>{shared.failure}</ErrorLine>}
      {!shared && <Skeleton width={qrSize()} height={qrSize()} />}
      {shared?.ok && (
        <Box inert={isBusy} sx={{ display: "grid", gap: 1.5, opacity: isBusy ? 0.38 : 1, transition: "opacity 200ms" }}>
          <Code shared={shared.value} isStale={isBusy} />
          <Preview text={shared.value.text} isInvisible={method === "zwc"} />
          <Measures shared={shared.value} isInvisible={method === "zwc"} />
          <ShareWays shared={shared.value} name={name} />
        </Box>
      )}
    </ResultCard>
  );
}

const heading = { display: "flex", alignItems: "center", gap: 1, fontWeight: 700 };

/**
 * The outer box has the gradient as its background, and its narrow padding lets that show as a
 * border around the inner surface. The strip on top keeps its 2px without the progress bar too, so
 * nothing moves when work starts or ends.
 */
function ResultCard({ isBusy, children }: { isBusy: boolean; children: ReactNode }) {
  return (
    <Box component="section" aria-busy={isBusy} sx={edge}>
      <Box sx={{ ...surface(color.surfaceContainerLow), borderRadius: "18.5px", overflow: "clip" }}>
        <Box sx={{ height: 2 }}>{isBusy && <LinearProgress sx={{ height: 2 }} />}</Box>
        <Box sx={{ display: "grid", gap: 1, p: 1.5, pt: 1 }}>{children}</Box>
      </Box>
    </Box>
  );
}

const edge = {
  p: "1.5px",
  borderRadius: 5,
  background: `linear-gradient(to bottom right, ${tint(color.primary, 55)}, ${tint(color.tertiary, 45)})`,
};

/** A stale code only keeps its place: a camera would read it however pale it is. */
function Code({ shared: { text, isJson, qrText }, isStale }: { shared: SharedText; isStale: boolean }) {
  const t = useTranslations().pages.profiles.share.mode;
  // Begins with the wanted size and follows the real width of the room once the observer reports
  // it.
  const [width, setWidth] = useState(qrSize);
  // React calls the returned function when the element goes away, which ends the observing. The
  // callback has to stay the same between renders, or the observer would be torn down and set up
  // again each time.
  const measure = useCallback((room: HTMLElement) => {
    const sizes = new ResizeObserver(() => setWidth(room.clientWidth));
    sizes.observe(room);
    return () => sizes.disconnect();
  }, []);
  // This return comes after the hooks, which must run in the same order on each render, whether
  // there is a code or not.
  if (qrText === undefined) return <Typography variant="bodySmall">{t.tooLongForQr}</Typography>;
  return (
    <Box ref={measure} sx={{ display: "grid", justifyItems: "center", gap: 0.75 }}>
      <Box sx={{ borderRadius: 4, bgcolor: isStale ? "surfaceContainerHighest" : undefined }}>
        <div style={{ visibility: isStale ? "hidden" : undefined }}>
          <QrCode text={qrText} size={qrSize()} maxWidth={width} />
        </div>
      </Box>
      {qrText !== text && !isJson && (
        <Typography variant="bodySmall" align="center">
          {t.qrShortest}
        </Typography>
      )}
    </Box>
  );
}

/** Its beginning; a tap shows the rest. */
function Preview({ text, isInvisible }: { text: string; isInvisible: boolean }) {
  const t = useTranslations().pages.profiles.share.mode;
  const app = useContainer();
  // Takes out the characters of the Unicode category Cf for display only: `a`, a zero-width space
  // and `b` are previewed as `ab`. Without this, the limit of the preview could be used up by
  // characters that nobody sees.
  const seen = isInvisible ? text.replace(/\p{Cf}+/gu, "") : text;
  // If the cut leaves the text as it was, the comparison below finds both equal and adds no
  // ellipsis.
  const start = cutText(seen, 140);
  // The import is wrapped in a function, so this view doesn't load the dialog's code until it is
  // called for. The dialog gets the whole text, invisible characters included.
  const showAll = () => app.read(dialogNotifierProvider)._show(() => import("./full_text_dialog.tsx"), { text });
  return (
    <ButtonBase onClick={showAll} aria-label={t.showAll} sx={preview}>
      <Typography variant="bodySmall" component="span" dir="auto" sx={twoLines}>
        {start === seen ? seen : `${start}…`}
      </Typography>
      <OpenIcon sx={{ fontSize: 16 }} />
    </ButtonBase>
  );
}

const preview = {
  gap: 1,
  minHeight: 48,
  px: 1.5,
  py: 1,
  borderRadius: 3,
  bgcolor: "surfaceContainerHighest",
  textAlign: "start",
};

/**
 * Limits the preview to two lines, whatever the cut has left. The line clamp needs this display
 * and orientation to work, and `anywhere` lets a long link or an encoded text without spaces break
 * instead of running out of the box.
 */
const twoLines = {
  flexGrow: 1,
  display: "-webkit-box",
  overflow: "hidden",
  overflowWrap: "anywhere",
  whiteSpace: "normal",
  WebkitBoxOrient: "vertical",
  WebkitLineClamp: 2,
} as const;

/**
 * The length counts a surrogate pair once, so it can be smaller than `text.length`. For an
 * invisible text the number of messages is struck out and a note follows.
 */
function Measures({ shared, isInvisible }: { shared: SharedText; isInvisible: boolean }) {
  const t = useTranslations().pages.profiles.share.mode;
  const sms = t.sms({ n: shared.smsParts });
  return (
    <>
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1 }}>
        <StatusPill tone="neutral">{t.chars({ n: shared.length })}</StatusPill>
        <StatusPill tone="neutral">{isInvisible ? <s>{sms}</s> : sms}</StatusPill>
      </Box>
      {isInvisible && <Typography variant="bodySmall">{t.smsUnsupported}</Typography>}
    </>
  );
}

/**
 * The alert role lets screen readers announce the failure when it appears.
 */
function ErrorLine({ children }: { children: string }) {
  return (
    <Typography role="alert" variant="bodyMedium" color="error" sx={{ display: "flex", gap: 1 }}>
      <ErrorIcon fontSize="small" />
      {children}
    </Typography>
  );
}
