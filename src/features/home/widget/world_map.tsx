import Box from "@mui/material/Box";
import { color, tint } from "../../../core/theme/css_colors.ts";
import map from "../assets/world_map.svg?no-inline";

/** The page's backdrop, with a soft light around the button. */
export function WorldMap() {
  return <Box aria-hidden sx={backdrop} />;
}

const fill = { position: "absolute", inset: 0, pointerEvents: "none" } as const;
const fade = "radial-gradient(60% 50% at 50% 42%, #000 40%, transparent)";
const dots = `url("${map}") 50% 40% / auto 62% no-repeat`;
const backdrop = {
  ...fill,
  backgroundColor: tint(color.primary, 5),
  mask: fade,
  WebkitMask: fade, // for Chrome before 120
  "&::before": {
    ...fill,
    content: '""',
    backgroundColor: color.onSurfaceVariant,
    opacity: 0.12,
    mask: dots,
    WebkitMask: dots,
  },
};
