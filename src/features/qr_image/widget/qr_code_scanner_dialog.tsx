import CloseIcon from "@mui/icons-material/CloseRounded";
import ImageIcon from "@mui/icons-material/ImageOutlined";
import NoCameraIcon from "@mui/icons-material/NoPhotographyOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import IconButton from "@mui/material/IconButton";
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
  useEffect(() => {
    const scanning = scanWithCamera(view.current as HTMLVideoElement).subscribe((now) =>
      now.kind === "found" ? close(now.text) : setScan(now),
    );
    return () => scanning.unsubscribe();
  }, [close]);

  const scanImage = async () => {
    const [image] = (await app.read(platformProvider).device.pickFiles({ endings: imageEndings })) ?? [];
    if (!image) return;
    const [text] = await decodeQrCodes(image.content).catch(() => []);
    if (text === undefined) app.read(inAppNotificationControllerProvider).showErrorToast(notFound);
    else close(text);
  };

  return (
    <Box sx={page}>
      <video ref={view} muted playsInline hidden={scan.kind !== "looking"} />
      {scan.kind === "starting" && <CircularProgress />}
      {scan.kind === "looking" && <Box sx={target} />}
      {scan.kind === "failed" && (
        <Problem
          problem={scan.problem}
          action={
            <Button variant="tonal" startIcon={<ImageIcon />} onClick={scanImage}>
              {pickImage}
            </Button>
          }
        />
      )}
      <Box sx={bar}>
        <IconButton aria-label={common.close} onClick={() => close()}>
          <CloseIcon />
        </IconButton>
        {scan.kind !== "failed" && (
          <IconButton aria-label={pickImage} onClick={scanImage}>
            <ImageIcon />
          </IconButton>
        )}
      </Box>
      {hint && <Box sx={hintBox}>{hint}</Box>}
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

const page = {
  flexGrow: 1,
  position: "relative",
  display: "grid",
  placeItems: "center",
  overflow: "auto",
  "& video": { position: "absolute", inset: 0, width: "100%", height: "100%", objectFit: "cover" },
} as const;

const target = {
  position: "absolute",
  inset: 0,
  m: "auto",
  width: "70vmin",
  height: "70vmin",
  border: 4,
  borderColor: "primaryContainer",
  borderRadius: 4,
  boxShadow: "0 0 0 100vmax rgb(0 0 0 / 40%)", // so that it shows on every picture
};

const bar = {
  position: "absolute",
  top: "env(safe-area-inset-top)",
  insetInline: 0,
  display: "flex",
  justifyContent: "space-between",
  p: 1,
  "& button": { bgcolor: "primaryContainer", color: "onPrimaryContainer" },
};

const hintBox = {
  position: "absolute",
  bottom: "env(safe-area-inset-bottom)",
  m: 2,
  px: 2,
  py: 1.5,
  borderRadius: 4,
  bgcolor: "primaryContainer",
  color: "onPrimaryContainer",
  typography: "bodyMedium",
  textAlign: "center",
};
