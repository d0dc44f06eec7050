import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import { useEffect, useRef } from "react";

/** How far the mark has to come down before letting go does something. */
const enough = 64;

/** Goes first on a page: a finger that pulls the page down from its top loads it again. */
export function PullToRefresh({ onRefresh }: { onRefresh: () => void }) {
  const mark = useRef<HTMLDivElement>(null);
  const latest = useRef(onRefresh);
  useEffect(() => {
    latest.current = onRefresh;
  });
  useEffect(() => (mark.current ? followFinger(mark.current, () => latest.current()) : undefined), []);
  return (
    <Box sx={{ position: "relative", zIndex: 1, height: 0, display: "grid", justifyItems: "center" }}>
      <Box ref={mark} aria-hidden sx={circle}>
        <RefreshIcon />
      </Box>
    </Box>
  );
}

const circle = {
  display: "grid",
  placeItems: "center",
  width: 40,
  height: 40,
  borderRadius: "50%",
  bgcolor: "secondaryContainer",
  color: "onSecondaryContainer",
  pointerEvents: "none",
  opacity: 0,
  "&[data-enough]": { bgcolor: "primary.main", color: "onPrimary" },
  "&:not([data-pulled])": { transition: "transform 200ms, opacity 200ms" },
};

function followFinger(mark: HTMLElement, refresh: () => void) {
  const page = mark.closest("main") ?? document.body;
  let start: number | undefined;
  let way = 0;
  const show = () => {
    mark.toggleAttribute("data-pulled", way > 0);
    mark.toggleAttribute("data-enough", way >= enough);
    mark.style.opacity = String(Math.min(1, way / enough));
    mark.style.transform = `translateY(${way - 40}px) rotate(${way * 4}deg)`;
  };
  const listening = new AbortController();
  const on = <K extends "touchstart" | "touchmove" | "touchend" | "touchcancel">(
    type: K,
    listener: (event: HTMLElementEventMap[K]) => void,
  ) => page.addEventListener(type, listener, { passive: false, signal: listening.signal });
  const letGo = () => {
    start = undefined;
    way = 0;
    show();
  };
  on("touchstart", ({ touches }) => {
    start = page.scrollTop <= 0 && touches.length === 1 ? touches[0]?.clientY : undefined;
  });
  on("touchmove", (event) => {
    const finger = event.touches[0]?.clientY;
    if (start === undefined || finger === undefined) return;
    if (finger <= start && way === 0) {
      start = undefined; // it scrolls instead
      return;
    }
    event.preventDefault();
    way = Math.min(1.5 * enough, Math.max(0, finger - start) / 2);
    show();
  });
  on("touchend", () => {
    if (way >= enough) refresh();
    letGo();
  });
  on("touchcancel", letGo);
  return () => listening.abort();
}
