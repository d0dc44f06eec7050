/*
 * Subscribes to the controller's stream and keeps one toast in state, which a new one replaces at
 * once; there is no queue. A toast leaves in two steps: `close` starts the exit transition, and
 * the end of that transition clears the state. The error boundary encloses only the toast, so a
 * failure there leaves the page standing.
 */
import CheckCircleIcon from "@mui/icons-material/CheckCircleRounded";
import ErrorIcon from "@mui/icons-material/ErrorRounded";
import Button from "@mui/material/Button";
import Snackbar from "@mui/material/Snackbar";
import SnackbarContent from "@mui/material/SnackbarContent";
import { type ReactNode, useEffect, useState } from "react";
import { type Breakpoints, useBreakpoint } from "../router/adaptive_layout/breakpoint.ts";
import { ErrorBoundary } from "../router/error_boundary.tsx";
import { useWatch } from "../state/react.tsx";
import { inAppNotificationControllerProvider, type Toast } from "./in_app_notification_controller.ts";
import { ToastLayer } from "./toast_layer.tsx";

/** Pixels between the lower edge and what floats over the page: on a phone it stays clear of the navigation bar. */
export const snackBarBottomGap = (breakpoint: Breakpoints) => (breakpoint === "mobile" ? 92 : 16);

const icons = {
  info: null,
  success: <CheckCircleIcon sx={{ color: "successContainer" }} />,
  error: <ErrorIcon sx={{ color: "errorContainer" }} />,
};

/** Shows the latest toast over the page and all that is open on it. */
export function SnackBarHost({ children }: { children: ReactNode }) {
  const { toasts } = useWatch(inAppNotificationControllerProvider);
  const gap = snackBarBottomGap(useBreakpoint());
  // `isOpen` is separate from the toast because its text must stay rendered while it goes out.
  // `id` is the Snackbar's key: a toast that follows number 1 gets 2, and so a fresh Snackbar with
  // its full 4 seconds, or 8 with an action, even if the text is the same.
  const [shown, setShown] = useState<{ toast: Toast; id: number; isOpen: boolean }>();

  useEffect(() => {
    const subscription = toasts.subscribe((toast) =>
      setShown((before) => ({ toast, id: (before?.id ?? 0) + 1, isOpen: true })),
    );
    // Ends the subscription on unmount, after which the controller logs new toasts instead of
    // emitting them, unless something else subscribes.
    return () => subscription.unsubscribe();
  }, [toasts]);

  const close = () => setShown((now) => now && { ...now, isOpen: false });
  const drop = (retry: () => void) => {
    // The failed toast goes before the retry, since rendering it again would fail again.
    setShown(undefined);
    retry();
  };
  return (
    <>
      {children}
      <ErrorBoundary onFailed={drop}>
        {shown && (
          <ToastLayer>
            <Snackbar
              key={shown.id}
              open={shown.isOpen}
              autoHideDuration={shown.toast.action ? 8000 : 4000}
              onClose={(_, reason) => reason !== "clickaway" && close()}
              slotProps={{ transition: { onExited: () => setShown((now) => (now?.isOpen ? now : undefined)) } }}
              sx={{ bottom: `calc(${gap}px + env(safe-area-inset-bottom))` }}
            >
              <SnackbarContent
                message={
                  <>
                    {icons[shown.toast.kind]}
                    <span>{shown.toast.message}</span>
                  </>
                }
                action={
                  shown.toast.action && (
                    <Button
                      onClick={() => {
                        if (!shown.isOpen) return; // a second tap while it leaves
                        // Closing comes before the action: if `onTap` shows a toast of its own, a
                        // later `close` would act on that new one.
                        close();
                        shown.toast.action?.onTap();
                      }}
                    >
                      {shown.toast.action.label}
                    </Button>
                  )
                }
              />
            </Snackbar>
          </ToastLayer>
        )}
      </ErrorBoundary>
    </>
  );
}
