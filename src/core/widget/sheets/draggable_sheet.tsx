import Box from "@mui/material/Box";
import Drawer from "@mui/material/Drawer";
import { type ReactNode, type UIEvent, useEffect, useRef, useState } from "react";
import { color, surface } from "../../theme/css_colors.ts";

interface Props {
  open: boolean;
  onClose: () => void;
  onExited?: () => void;
  /** Parts of the screen's height: where the sheet opens, how far it can be pulled up, and where it closes. */
  opened?: number;
  highest?: number;
  lowest?: number;
  children: ReactNode;
}

/**
 * A sheet for a long list: it is pulled up first and then scrolls. Both are one scrolling, of a window as high as the
 * sheet can get, in which the sheet lies below an empty space.
 */
export function DraggableSheet({ open, onClose, onExited, children, ...heights }: Props) {
  const { opened = 35, highest = 85, lowest = 25 } = heights;
  const [isReady, setReady] = useState(false);
  useEffect(() => setReady(true), []); // a drawer that is open from the start doesn't come up
  // Always the same function: React would call another one again, and send the user's scrolling back.
  const [startAtOpened] = useState(
    () => (view: HTMLElement | null) => view?.scrollTo(0, ((opened - lowest) / 100) * window.innerHeight),
  );
  // A screen reader scrolls, too, and doesn't mean to close the sheet.
  const isPulled = useRef(false);
  const pull = () => {
    isPulled.current = true;
  };
  return (
    <Drawer
      anchor="bottom"
      open={open && isReady}
      onClose={onClose}
      slotProps={{
        transition: { onExited },
        paper: {
          ref: startAtOpened,
          onTouchMove: pull,
          onWheel: pull,
          onScroll: ({ currentTarget }: UIEvent) => isPulled.current && currentTarget.scrollTop <= 0 && onClose(),
          sx: { ...scroller, height: `min(${highest}dvh, 100dvh - env(safe-area-inset-top))` },
        },
      }}
    >
      <Box sx={{ flex: "none", height: `${highest - lowest}dvh` }} />
      <Box sx={sheet}>
        <Box sx={grip} />
        {children}
      </Box>
    </Drawer>
  );
}

const scroller = {
  "&&": { maxHeight: "none", pb: 0, backgroundColor: "transparent" },
  overscrollBehavior: "contain",
  pointerEvents: "none", // what is free above the sheet still belongs to the backdrop
  scrollPaddingBlock: "48px 80px",
  "&::-webkit-scrollbar": { display: "none" },
} as const;

const sheet = {
  ...surface(color.surfaceContainerLow),
  flex: "none",
  display: "flex",
  flexDirection: "column",
  minHeight: "100%",
  borderRadius: "32px 32px 0 0",
  pointerEvents: "auto",
} as const;

const grip = {
  position: "sticky",
  top: 0,
  zIndex: 1,
  flex: "none",
  height: 36,
  borderRadius: "32px 32px 0 0",
  background: `linear-gradient(${color.outline} 0 0) center / 32px 4px no-repeat, var(--surface)`,
} as const;

/** Buttons that stay in sight below a long list. */
export const sheetFooter = {
  position: "sticky",
  bottom: 0,
  display: "flex",
  flexWrap: "wrap",
  justifyContent: "center",
  gap: 1,
  mt: "auto",
  px: 2,
  pt: 4,
  pb: "calc(8px + env(safe-area-inset-bottom))",
  background: "linear-gradient(transparent, var(--surface) 32px)",
  "& *": { scrollMarginBlock: "80px -80px" }, // counts as lying higher, or the list would scroll to show it
} as const;

/** For details to read: they begin with more of the screen, and can take all of it. */
export const DetailsSheet = (props: Omit<Props, "opened" | "highest" | "lowest">) => (
  <DraggableSheet opened={70} highest={100} lowest={40} {...props} />
);

/** For a list below an explanation. */
export const TallSheet = (props: Omit<Props, "opened" | "highest" | "lowest">) => (
  <DraggableSheet opened={60} highest={90} {...props} />
);
