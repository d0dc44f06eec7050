import Dialog from "@mui/material/Dialog";
import type { OverlayFrame } from "../overlays.ts";

export const DialogFrame: OverlayFrame = ({ onExited, ...props }) => (
  <Dialog slotProps={{ transition: { onExited } }} {...props} />
);
