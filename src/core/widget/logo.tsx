import Box from "@mui/material/Box";
import logo from "../assets/logo.svg";

/** The app's mark in the colour of the text around it. */
export function Logo({ size = 24 }: { size?: number | string }) {
  return (
    <Box
      aria-hidden
      sx={{
        flex: "none",
        width: size,
        height: size,
        bgcolor: "currentColor",
        WebkitMask: `url("${logo}") center / contain`,
      }}
    />
  );
}
