import { useTheme } from "@mui/material/styles";
import { useEffect } from "react";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { useWatch } from "../../../core/state/react.tsx";

/** The bars around the page take its colour, and icons that can be read on it. */
export function SystemBars() {
  const { device } = useWatch(platformProvider);
  const { mode, background } = useTheme().palette;
  const navigationBar = background.default;
  useEffect(() => {
    device.styleSystemBars({ navigationBar, darkIcons: mode === "light" }).catch(() => {}); // bars can do without
  }, [device, navigationBar, mode]);
  return null;
}
