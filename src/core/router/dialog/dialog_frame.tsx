import Dialog from "@mui/material/Dialog";
import { color, surface } from "../../theme/css_colors.ts";
import { goBack, PageBackContext } from "../../widget/focus/back.ts";
import type { OverlayFrame } from "../overlays.ts";

export const DialogFrame: OverlayFrame = ({ onExited, ...props }) => (
  <Dialog slotProps={{ transition: { onExited } }} {...props} />
);

/** This frame is for long lists, such as a choice among thousands of proxies. */
export const LargeFrame: OverlayFrame = ({ onExited, ...props }) => (
  <Dialog maxWidth={false} slotProps={{ transition: { onExited }, paper: { sx: large } }} {...props} />
);
const large = {
  ...surface(color.surfaceContainerLow), // cards stand out on it, in the dark, too
  width: "100%",
  maxWidth: 820,
  height: "100%",
  maxHeight: "min(920px, 100% - 40px)",
  mx: 1.5,
  my: 0,
};

/**
 * This frame is for pages that return a result. Every exit acts as the back key, so that the page can ask before it
 * discards changes.
 */
export const FullScreenFrame: OverlayFrame = ({ open, onExited, children }) => (
  <Dialog
    fullScreen
    open={open}
    onClose={goBack}
    slotProps={{ transition: { onExited }, paper: { sx: { ...surface(color.page), m: 0, borderRadius: 0 } } }}
  >
    <PageBackContext value={goBack}>{children}</PageBackContext>
  </Dialog>
);
