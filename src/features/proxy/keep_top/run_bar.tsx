import Box from "@mui/material/Box";
import LinearProgress from "@mui/material/LinearProgress";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { standard } from "../../../core/theme/motion.ts";

interface Props {
  total: number;
  /** How many of the total each layer stands for, the lowest first. */
  layers: readonly { readonly count: number; readonly color: string }[];
  isBusy: boolean;
}

/** Shows how many proxies run, or how far a test of all has come. */
export function RunBar({ total, layers, isBusy }: Props) {
  if (isBusy) return <LinearProgress />;
  return (
    <Box
      aria-hidden
      sx={{
        position: "relative",
        overflow: "hidden",
        height: 8,
        borderRadius: 1,
        bgcolor: tint(color.onSurface, 8),
      }}
    >
      {layers.map(({ count, color }) => (
        <Box
          key={color}
          style={{ width: widthOf(count, total), backgroundColor: color }}
          sx={{
            position: "absolute",
            insetBlock: 0,
            left: 0,
            borderRadius: "inherit",
            transition: `width 500ms ${standard}`,
          }}
        />
      ))}
    </Box>
  );
}

/** One of thousands is still seen. */
const widthOf = (count: number, total: number) =>
  count < 1 || total < 1 ? 0 : `${Math.min(1, Math.max(count / total, 0.025)) * 100}%`;
