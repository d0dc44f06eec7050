import { type MouseEvent, useState } from "react";
import { useWatch } from "../state/react.tsx";
import { useBack } from "../widget/focus/back.ts";
import { useSubject } from "../widget/use_subject.ts";
import { BrokenOverlay, ErrorBoundary } from "./error_boundary.tsx";
import { type Overlay, openingTime, overlaysProvider } from "./overlays.ts";

/** Draws the dialogs and sheets over the pages. The back key closes the topmost. */
export function OverlayHost() {
  const overlays = useWatch(overlaysProvider);
  const shown = useSubject(overlays.all).map((overlay) => {
    const remove = () => overlays.remove(overlay.id);
    /** Without its frame there is nothing left that the user could close. */
    const drop = () => {
      overlay.close();
      remove();
    };
    return (
      <ErrorBoundary key={overlay.id} onFailed={drop}>
        <ShownOverlay {...overlay} onExited={remove} />
      </ErrorBoundary>
    );
  });
  // An overlay that fails while it is taken down takes its own boundary along. The others are drawn again.
  return <ErrorBoundary onFailed={(retry) => retry()}>{shown}</ErrorBoundary>;
}

function ShownOverlay({ Frame, content, isOpen, close, onExited }: Overlay & { onExited: () => void }) {
  useBack(close, isOpen);
  const [openedAt] = useState(() => performance.now());
  /** A backdrop tap is ignored while the overlay opens: it is the second tap of a double tap. */
  const onClose = (event?: { timeStamp: number }, reason?: string) => {
    if (!event || reason !== "backdropClick" || event.timeStamp > openedAt + openingTime) close();
  };
  /** So is one on what has just come up under the finger. */
  const ignoreSecondTap = (event: MouseEvent) => {
    if (event.detail < 2 || event.timeStamp > openedAt + openingTime) return;
    event.preventDefault();
    event.stopPropagation();
  };
  return (
    <div onClickCapture={ignoreSecondTap} style={{ display: "contents" }}>
      <Frame open={isOpen} onClose={onClose} onExited={onExited}>
        <ErrorBoundary fallback={(error) => <BrokenOverlay error={error} close={close} />}>{content}</ErrorBoundary>
      </Frame>
    </div>
  );
}
