import CancelIcon from "@mui/icons-material/CancelRounded";
import CheckCircleIcon from "@mui/icons-material/CheckCircleRounded";
import ErrorIcon from "@mui/icons-material/ErrorRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import { color } from "../../../core/theme/css_colors.ts";
import { NetworkCheckStatus } from "../../../korvanecore/generated/kcore/network_tests_pb.ts";

const { OK, PARTIAL, FAILED } = NetworkCheckStatus;

export function networkCheckColor(status: NetworkCheckStatus): string {
  if (status === OK) return color.success;
  if (status === PARTIAL) return color.warning;
  return status === FAILED ? color.error : color.primary;
}

export function StatusIcon({ status, size }: { status: NetworkCheckStatus; size: number }) {
  const Icon = status === OK ? CheckCircleIcon : status === PARTIAL ? ErrorIcon : status === FAILED && CancelIcon;
  return (
    <Box aria-hidden sx={{ display: "flex", color: networkCheckColor(status) }}>
      {Icon ? (
        <Icon sx={{ fontSize: size }} />
      ) : (
        <CircularProgress size={(size * 2) / 3} color="inherit" sx={{ m: `${size / 6}px` }} />
      )}
    </Box>
  );
}
