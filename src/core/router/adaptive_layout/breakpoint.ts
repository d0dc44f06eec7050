import { useWatch } from "../../state/react.tsx";
import { PlatformUtils } from "../../utils/device/platform_utils.ts";
import { useWindowSize } from "../../widget/window_size.ts";

/** The layout classes of the window. */
export type Breakpoints = "mobile" | "tablet" | "desktop";

/** Classifies a window by its size in CSS pixels. An unfolded foldable counts as a phone, since it is used like one. */
export function breakpointOf(width: number, height: number, isFoldable: boolean): Breakpoints {
  if (isFoldable && Math.min(width, height) >= 600 && width < 1200) return "mobile";
  if (width < 600) return "mobile";
  return width < 840 ? "tablet" : "desktop";
}

/** The window's layout class as it is now. */
export function useBreakpoint(): Breakpoints {
  const { width, height } = useWindowSize();
  return breakpointOf(width, height, useWatch(PlatformUtils.foldable));
}
