import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { color, tint } from "../../theme/css_colors.ts";
import { AmbientLoop, inLoop } from "./ambient_loop.tsx";

interface Props {
  width: number | string;
  height: number | string;
}

/** Stands where something is loading, in its size, so that nothing jumps when it arrives. */
export function ShimmerSkeleton({ period = 1000, ...size }: Props & { period?: number }) {
  return (
    <AmbientLoop
      period={period}
      still={<Skeleton {...size} />}
      moving={<Skeleton {...size} shimmer={{ ...sweep, ...inLoop(pass) }} />}
    />
  );
}

export function Skeleton({ width, height, shimmer }: Props & { shimmer?: object }) {
  return (
    <Box
      aria-hidden
      sx={{
        width,
        height,
        maxWidth: "100%",
        m: "auto",
        borderRadius: 2,
        bgcolor: tint(color.onSurfaceVariant, 16),
        ...shimmer,
      }}
    />
  );
}

const sweep = {
  backgroundImage: `linear-gradient(45deg, transparent 40%, ${tint(color.secondary, 24)}, transparent 60%)`,
  backgroundSize: "300% 100%",
  backgroundRepeat: "no-repeat",
};
const pass = keyframes({ from: { backgroundPosition: "100% 0" }, to: { backgroundPosition: "0 0" } });
