import CloseIcon from "@mui/icons-material/CloseRounded";
import ImageIcon from "@mui/icons-material/ImageOutlined";
import NoCameraIcon from "@mui/icons-material/NoPhotographyOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { EmptyState } from "../../../core/widget/empty_state.tsx";
import { decodeQrCodes, imageEndings } from "../data/decode_qr_codes.ts";
import { type CameraProblem, type CameraScan, scanWithCamera } from "../data/scan_with_camera.ts";

/** Answers the text of the first code that the camera sees, or of one in a picture. */
export default function QrCodeScannerDialog({ hint, close }: { hint: string | undefined; close: Close<string> }) {
  const { common, dialogs } = useTranslations();
  const { pickImage, notFound } = dialogs.qrScanner;
  const app = useContainer();
  const view = useRef<HTMLVideoElement>(null);
  const [scan, setScan] = useState<CameraScan>({ kind: "starting" });
  const [isReading, setReading] = useState(false);
  useEffect(() => {
    const scanning = scanWithCamera(view.current as HTMLVideoElement).subscribe((now) =>
      now.kind === "found" ? close(now.text) : setScan(now),
    );
    return () => scanning.unsubscribe();
  }, [close]);

  const scanImage = async () => {
    const [image] = (await app.read(platformProvider).device.pickFiles({ endings: imageEndings })) ?? [];
    if (!image) return;
    setReading(true);
    const [text] = await decodeQrCodes(image.content).catch(() => []);
    if (!view.current) return; // closed meanwhile
    setReading(false);
    if (text === undefined) app.read(inAppNotificationControllerProvider).showErrorToast(notFound);
    else close(text);
  };

  return (
    <Box sx={page}>
      <video ref={view} muted playsInline hidden={scan.kind !== "looking"} />
      <Box sx={{ display: "flex", justifyContent: "space-between", "& button": onPicture }}>
        <IconButton aria-label={common.close} onClick={() => close()}>
          <CloseIcon />
        </IconButton>
        {scan.kind !== "failed" && (
          <IconButton aria-label={pickImage} loading={isReading} onClick={scanImage}>
            <ImageIcon />
          </IconButton>
        )}
      </Box>
      <Box sx={{ flexGrow: 1, display: "grid", placeItems: "center" }}>
        {scan.kind === "starting" && <CircularProgress />}
        {scan.kind === "looking" && <Box sx={target} />}
        {scan.kind === "failed" && (
          <Problem
            problem={scan.problem}
            action={
              <Button variant="tonal" startIcon={<ImageIcon />} loading={isReading} onClick={scanImage}>
                {pickImage}
              </Button>
            }
          />
        )}
      </Box>
      {hint && (
        <Typography
          variant="bodyMedium"
          sx={{ ...onPicture, m: 1, px: 2, py: 1.5, borderRadius: 4, textAlign: "center" }}
        >
          {hint}
        </Typography>
      )}
    </Box>
  );
}

function Problem({ problem, action }: { problem: CameraProblem; action: ReactNode }) {
  const { common, dialogs } = useTranslations();
  const { allowCamera, noCamera, cameraInUse } = dialogs.qrScanner;
  const texts = {
    refused: { title: common.msg.permission.denied, message: allowCamera },
    missing: { title: noCamera },
    inUse: { title: cameraInUse },
  };
  return <EmptyState icon={<NoCameraIcon />} {...texts[problem]} action={action} />;
}

/** The picture fills the screen, and all else lies on it. */
const page = {
  flexGrow: 1,
  position: "relative",
  isolation: "isolate",
  display: "flex",
  flexDirection: "column",
  gap: 1,
  p: 1,
  pt: "calc(8px + env(safe-area-inset-top))",
  pb: "calc(8px + env(safe-area-inset-bottom))",
  overflow: "auto",
  "& video": { position: "absolute", zIndex: -1, inset: 0, width: "100%", height: "100%", objectFit: "cover" },
} as const;

const target = {
  position: "relative",
  zIndex: -1,
  width: "70vmin",
  aspectRatio: "1",
  border: 4,
  borderColor: "primaryContainer",
  borderRadius: 4,
  boxShadow: "0 0 0 100vmax rgb(0 0 0 / 40%)", // so that it shows on every picture
};

const onPicture = { bgcolor: "primaryContainer", color: "onPrimaryContainer" };
