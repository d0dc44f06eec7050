import Popover from "@mui/material/Popover";
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { color, surface } from "../../theme/css_colors.ts";
import { useBack } from "../focus/back.ts";

interface Props {
  /** Draws what opens it. */
  builder: (toggle: () => void, isOpen: boolean) => ReactNode;
  /** Runs when it has closed, whatever closed it. */
  onClosed?: () => void;
  children: (close: () => void) => ReactNode;
}

/** Hangs controls below a button: they stay open while the user tries them, unlike an `AdaptiveMenu`. */
export function DropDown({ builder, onClosed, children }: Props) {
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  useBack(close, isOpen);
  const latest = useRef(onClosed);
  useLayoutEffect(() => {
    latest.current = onClosed;
  });
  useEffect(() => (isOpen ? () => latest.current?.() : undefined), [isOpen]);
  return (
    <>
      <span ref={anchor} style={{ display: "inline-flex", maxWidth: "100%" }}>
        {builder(() => setOpen(!isOpen), isOpen)}
      </span>
      <Popover
        anchorEl={() => anchor.current as HTMLElement}
        anchorOrigin={{ vertical: "bottom", horizontal: "center" }}
        transformOrigin={{ vertical: "top", horizontal: "center" }}
        open={isOpen}
        onClose={close}
        slotProps={{ paper: { sx: panel } }}
      >
        {children(close)}
      </Popover>
    </>
  );
}

const panel = {
  ...surface(color.surfaceContainer),
  width: 320,
  maxHeight: "min(420px, 100% - 32px)",
  mt: 0.5,
  px: 2.5,
  py: 1.5,
  borderRadius: 4,
  boxShadow: 1,
};
