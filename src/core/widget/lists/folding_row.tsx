import ExpandIcon from "@mui/icons-material/ExpandMoreRounded";
import Box from "@mui/material/Box";
import Collapse from "@mui/material/Collapse";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import { type ReactNode, useId, useRef, useState } from "react";

interface Props {
  icon?: ReactNode;
  title: ReactNode;
  subtitle: ReactNode;
  /** Can close the row again, once the user has chosen something. */
  children: ReactNode | ((fold: () => void) => ReactNode);
}

/** A row that a tap opens to what belongs to it. */
export function FoldingRow({ icon, title, subtitle, children }: Props) {
  const [isOpen, setOpen] = useState(false);
  const id = useId();
  const row = useRef<HTMLDivElement>(null);
  const fold = () => {
    setOpen(false);
    row.current?.focus();
  };
  return (
    <Box sx={{ borderRadius: "inherit" }}>
      <ListItemButton
        ref={row}
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={() => setOpen(!isOpen)}
        sx={{ borderRadius: "inherit" }}
      >
        {icon && <ListItemIcon>{icon}</ListItemIcon>}
        <ListItemText primary={title} secondary={subtitle} />
        <ExpandIcon color="action" sx={{ transition: "rotate 200ms", rotate: isOpen ? "180deg" : "none" }} />
      </ListItemButton>
      <Collapse id={id} in={isOpen} unmountOnExit>
        <Box sx={{ display: "grid", gap: 1.5, px: 2, pb: 2 }}>
          {typeof children === "function" ? children(fold) : children}
        </Box>
      </Collapse>
    </Box>
  );
}
