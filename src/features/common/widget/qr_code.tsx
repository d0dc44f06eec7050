import QrCodeIcon from "@mui/icons-material/QrCodeRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useMemo } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { seedSchemes } from "../../../core/theme/seed_schemes.ts";
import { systemColorSchemesProvider } from "../../../core/theme/system_color_schemes.ts";
import { Logo } from "../../../core/widget/logo.tsx";
import { makeQrCode, pathOf } from "../model/qr_matrix.ts";
import { qrSizes } from "../model/qr_sizes.ts";

interface Props {
  text: string;
  size: number;
  /** Room that a code with many modules may grow into. */
  maxWidth?: number;
}

/** Dark on white in every theme, for the cameras' sake. */
export function QrCode({ text, size, maxWidth }: Props) {
  const { mode } = useTranslations().pages.profiles.share;
  const code = useMemo(() => makeQrCode(text), [text]);
  const { primary, onPrimary, onSurface } = (useWatch(systemColorSchemesProvider).value ?? seedSchemes).light;
  if (!code) {
    return (
      <Box sx={{ ...tooLong, width: size }}>
        <QrCodeIcon />
        <Typography variant="bodySmall">{mode.tooLongForQr}</Typography>
      </Box>
    );
  }
  const { modules, hasLogo } = code;
  const { module, quiet } = qrSizes(modules.length, size, maxWidth, window.devicePixelRatio);
  const side = modules.length * module + 2 * quiet;
  const logo = Math.min(44, Math.max(36, 0.21 * side));
  return (
    <Box sx={{ position: "relative", width: side, height: side, borderRadius: 4, bgcolor: "#fff" }}>
      <Box
        component="svg"
        role="img"
        aria-label={mode.viewQr}
        viewBox={`0 0 ${modules.length} ${modules.length}`}
        shapeRendering="crispEdges"
        sx={{ position: "absolute", inset: `${quiet}px` }}
      >
        <path fill={primary} d={pathOf(modules, "finder")} />
        <path fill={onSurface} d={pathOf(modules, "data")} />
      </Box>
      {hasLogo && (
        <Box
          sx={{
            ...badge,
            width: logo,
            height: logo,
            borderRadius: `${0.3 * logo}px`,
            bgcolor: primary,
            color: onPrimary,
          }}
        >
          <Logo size="64%" />
        </Box>
      )}
    </Box>
  );
}

const tooLong = {
  display: "grid",
  justifyItems: "center",
  gap: 0.75,
  p: 1.5,
  borderRadius: 4,
  bgcolor: "surfaceContainerHighest",
  color: "onSurfaceVariant",
  textAlign: "center",
};

const badge = {
  position: "absolute",
  inset: 0,
  m: "auto",
  display: "grid",
  placeItems: "center",
  border: "3px solid #fff",
};
