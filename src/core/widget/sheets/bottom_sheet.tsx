import Box from "@mui/material/Box";
import SwipeableDrawer from "@mui/material/SwipeableDrawer";
import { type ReactNode, useEffect, useState } from "react";

interface Props {
  open: boolean;
  onClose: () => void;
  onExited?: () => void;
  /** Under a `SheetHeader`. */
  children: ReactNode;
}

/** Comes up from the bottom edge and follows the finger down again. */
export function BottomSheet({ open, onClose, onExited, children }: Props) {
  const [isReady, setReady] = useState(false);
  useEffect(() => setReady(true), []); // a drawer that is open from the start doesn't come up
  return (
    <SwipeableDrawer
      anchor="bottom"
      open={open && isReady}
      onClose={onClose}
      onOpen={() => {}}
      disableSwipeToOpen
      disableDiscovery
      ModalProps={{ keepMounted: false }}
      slotProps={{ transition: { onExited } }}
    >
      <Box sx={{ flex: "none", width: 32, height: 4, m: "16px auto", borderRadius: 1, bgcolor: "outline" }} />
      <Box sx={{ px: 2, pb: 3, overflowY: "auto" }}>{children}</Box>
    </SwipeableDrawer>
  );
}
