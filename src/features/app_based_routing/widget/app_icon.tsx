import AndroidIcon from "@mui/icons-material/AndroidRounded";
import Box from "@mui/material/Box";
import { useWatch } from "../../../core/state/react.tsx";
import { appLogoProvider } from "../data/installed_apps.ts";

/** An app's icon, read when it is first seen. Its place stays empty until then. */
export function AppIcon({ packageName, size }: { packageName: string; size: number }) {
  const icon = useWatch(appLogoProvider(packageName), ({ value }) => value);
  return (
    <Box
      component="span"
      sx={{ flex: "none", display: "grid", placeItems: "center", width: size, height: size, color: "onSurfaceVariant" }}
    >
      {icon && <img alt="" src={icon} width={size} height={size} decoding="async" />}
      {icon === null && <AndroidIcon sx={{ fontSize: size * 0.75 }} />}
    </Box>
  );
}
