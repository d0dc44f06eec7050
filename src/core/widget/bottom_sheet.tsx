import Box from "@mui/material/Box";
import SwipeableDrawer from "@mui/material/SwipeableDrawer";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useBack } from "./back.ts";

interface Props {
  open: boolean;
  onClose: () => void;
  title?: string;
  children: ReactNode;
}

/** Comes up from the bottom edge and follows the finger down again. */
export function BottomSheet({ open, onClose, title, children }: Props) {
  useBack(onClose, open);
  return (
    <SwipeableDrawer
      anchor="bottom"
      open={open}
      onClose={onClose}
      onOpen={() => {}}
      disableSwipeToOpen
      disableDiscovery
      ModalProps={{ keepMounted: false }}
    >
      <Box sx={{ flex: "none", width: 32, height: 4, m: "16px auto", borderRadius: 1, bgcolor: "outline" }} />
      {title && (
        <Typography variant="titleLarge" component="h2" sx={{ px: 3, pb: 2 }}>
          {title}
        </Typography>
      )}
      <Box sx={{ px: 2, pb: 3, overflowY: "auto" }}>{children}</Box>
    </SwipeableDrawer>
  );
}
