import { useSyncExternalStore } from "react";
import { useWatch } from "../../state/react.tsx";
import { PlatformUtils } from "../../utils/platform_utils.ts";

/** The layout classes of the window. */
export type Breakpoints = "mobile" | "tablet" | "desktop";

/** In CSS pixels. An unfolded phone stays a phone: its halves are used like one. */
export function breakpointOf(width: number, height: number, isFoldable: boolean): Breakpoints {
  if (isFoldable && Math.min(width, height) >= 600 && width < 1200) return "mobile";
  if (width < 600) return "mobile";
  return width < 840 ? "tablet" : "desktop";
}

/** The window's layout class as it is now. */
export function useBreakpoint(): Breakpoints {
  const isFoldable = useWatch(PlatformUtils.foldable);
  return useSyncExternalStore(onResize, () => breakpointOf(window.innerWidth, fullHeight(), isFoldable));
}

let tallest = { width: 0, height: 0 };

/** Also while a keyboard takes a part of the height; it leaves the width alone. */
function fullHeight() {
  const { innerWidth: width, innerHeight: height } = window;
  if (width !== tallest.width || height > tallest.height) tallest = { width, height };
  return tallest.height;
}

function onResize(redraw: () => void) {
  window.addEventListener("resize", redraw);
  return () => window.removeEventListener("resize", redraw);
}
