import { useState } from "react";
import { useWatch } from "../state/react.tsx";
import { useBack } from "../widget/focus/back.ts";
import { useSubject } from "../widget/use_subject.ts";
import { type Overlay, openingTime, overlaysProvider } from "./overlays.ts";

/** Draws the dialogs and sheets over the pages. The back key closes the topmost. */
export function OverlayHost() {
  const overlays = useWatch(overlaysProvider);
  return useSubject(overlays.all).map((overlay) => (
    <ShownOverlay key={overlay.id} {...overlay} onExited={() => overlays.remove(overlay.id)} />
  ));
}

function ShownOverlay({ Frame, content, isOpen, close, onExited }: Overlay & { onExited: () => void }) {
  useBack(close, isOpen);
  const [openedAt] = useState(() => performance.now());
  /** A backdrop tap is ignored while the overlay opens: it is the second tap of a double tap. */
  const onClose = (event?: { timeStamp: number }, reason?: string) => {
    if (!event || reason !== "backdropClick" || event.timeStamp > openedAt + openingTime) close();
  };
  return (
    <Frame open={isOpen} onClose={onClose} onExited={onExited}>
      {content}
    </Frame>
  );
}
