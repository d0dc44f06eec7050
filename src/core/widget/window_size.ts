import { useSyncExternalStore } from "react";

let size = { width: 0, height: 0 };

/** The window's size in CSS pixels, also while a keyboard takes a part of its height: it leaves the width alone. */
export const useWindowSize = () => useSyncExternalStore(onResize, measure);

function measure() {
  const { innerWidth: width, innerHeight: height } = window;
  if (width !== size.width || height > size.height) size = { width, height };
  return size;
}

function onResize(redraw: () => void) {
  window.addEventListener("resize", redraw);
  return () => window.removeEventListener("resize", redraw);
}
