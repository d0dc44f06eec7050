import Box from "@mui/material/Box";
import DialogActions from "@mui/material/DialogActions";
import DialogContent from "@mui/material/DialogContent";
import DialogTitle from "@mui/material/DialogTitle";
import type { ReactNode } from "react";

interface Props {
  icon?: ReactNode;
  title?: ReactNode;
  /** Text buttons; the one that goes on comes last. */
  actions?: ReactNode;
  children: ReactNode;
}

/** What stands in a dialog: something to read or to choose, and below it the buttons. */
export function AlertDialog({ icon, title, actions, children }: Props) {
  return (
    <>
      {icon && <Box sx={{ display: "grid", placeItems: "center", pt: 3, color: "secondary.main" }}>{icon}</Box>}
      {title && <DialogTitle sx={icon ? { pt: 2, textAlign: "center" } : undefined}>{title}</DialogTitle>}
      <DialogContent sx={{ pt: title ? 0 : 3, pb: actions ? 0 : 3, whiteSpace: "pre-line", overflowWrap: "anywhere" }}>
        {children}
      </DialogContent>
      {actions && <DialogActions>{actions}</DialogActions>}
    </>
  );
}
