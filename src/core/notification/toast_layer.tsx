import { type ReactNode, useLayoutEffect, useState } from "react";
import { createPortal } from "react-dom";

/**
 * While a dialog, sheet or menu is open, screen readers and the focus reach nothing outside of it. So this layer moves
 * into the topmost one. As a popover it is still drawn over the whole window, wherever it lies.
 */
export function ToastLayer({ children }: { children: ReactNode }) {
  const [layer] = useState(() => Object.assign(document.createElement("div"), { popover: "manual" }));
  useLayoutEffect(() => {
    const { body, documentElement } = document;
    const move = () => {
      const place = [...body.querySelectorAll(topmostSurface)].at(-1) ?? body;
      layer.removeAttribute("aria-hidden"); // what opens hides all other children of the body
      if (layer.parentElement === place) return;
      place.append(layer);
      layer.showPopover?.(); // the tests' document has no popovers
    };
    layer.style.all = "unset";
    move();
    const observer = new MutationObserver(move);
    observer.observe(body, { childList: true });
    observer.observe(documentElement, { attributeFilter: ["aria-hidden"], subtree: true });
    return () => {
      observer.disconnect();
      layer.remove();
    };
  }, [layer]);
  return createPortal(children, layer);
}

const topmostSurface = ".MuiModal-root:not([aria-hidden]) :is(.MuiDialog-paper, .MuiDrawer-paper, .MuiPopover-paper)";
