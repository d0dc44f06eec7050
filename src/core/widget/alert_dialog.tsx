import Box from "@mui/material/Box";
import DialogActions from "@mui/material/DialogActions";
import DialogContent from "@mui/material/DialogContent";
import DialogTitle from "@mui/material/DialogTitle";
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { focusableIn } from "./arrow_keys.ts";

interface Props {
  icon?: ReactNode;
  title?: ReactNode;
  /** Text buttons; the one that goes on comes last. */
  actions?: ReactNode;
  /** For two columns, where the window has room for them. */
  isWide?: boolean;
  children: ReactNode;
}

/** What stands in a dialog: something to read or to choose, and below it the buttons. */
export function AlertDialog({ icon, title, actions, isWide, children }: Props) {
  const content = useRef<HTMLDivElement>(null);
  const [isLongText, setLongText] = useState(false);
  useLayoutEffect(() => {
    const { current } = content;
    setLongText(!!current && current.scrollHeight > current.clientHeight && focusableIn(current).length === 0);
  }, []);
  return (
    <>
      {icon && <Box sx={{ display: "grid", placeItems: "center", pt: 3, color: "secondary.main" }}>{icon}</Box>}
      {title && <DialogTitle sx={{ pb: 1, ...(icon && { pt: 2, textAlign: "center" }) }}>{title}</DialogTitle>}
      <DialogContent
        ref={content}
        data-wide={isWide}
        tabIndex={isLongText ? 0 : undefined}
        onKeyDown={isLongText ? scrollFirst : undefined}
        sx={{ "&&": { pt: title ? 1 : 3 }, pb: actions ? 1 : 3, whiteSpace: "pre-line", overflowWrap: "anywhere" }}
      >
        {children}
      </DialogContent>
      {actions && <DialogActions sx={{ pt: 2 }}>{actions}</DialogActions>}
    </>
  );
}

/** A remote control reads a text to its end before it goes on to the buttons. */
function scrollFirst(event: KeyboardEvent<HTMLElement>) {
  const { scrollTop, scrollHeight, clientHeight } = event.currentTarget;
  const isBelow = event.key === "ArrowDown" && scrollTop + clientHeight < scrollHeight - 1;
  const isAbove = event.key === "ArrowUp" && scrollTop > 0;
  if (isBelow || isAbove) event.stopPropagation();
}
