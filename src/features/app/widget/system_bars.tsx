import { useTheme } from "@mui/material/styles";

/** The bars around the page take its colour, and icons that can be read on it. */
export function SystemBars() {
  return <meta name="theme-color" content={useTheme().palette.background.default} />;
}
