import { type CSSObject, keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { type RefObject, useEffect, useRef, useState } from "react";
import { Offstage } from "../state/offstage.tsx";
import { transitions } from "../theme/motion.ts";
import { PageBackContext } from "../widget/back.ts";
import { NativeSplash } from "../widget/native_splash.ts";
import { useRouter } from "./go_router_notifer.ts";
import type { Parameters, Place } from "./locations.ts";
import { PageErrorBoundary } from "./page_error_boundary.tsx";
import type { PageSource } from "./page_source.ts";
import { routePages } from "./route_pages.tsx";
import type { RouteName, TransitionType } from "./route_table.ts";

interface Props {
  place: Place;
  /** Whether it is the page that the user works with. */
  isShown: boolean;
  /** While it moves, the page below or above it can still be seen. */
  isHidden: boolean;
  canGoBack: boolean;
  motion: "enter" | "leave" | undefined;
  onRest: () => void;
}

/** A page, and how it comes and goes. */
export function PageFrame({ place: { route, parameters }, isShown, isHidden, canGoBack, motion, onRest }: Props) {
  const router = useRouter();
  const page = routePages[route.name as RouteName] as PageSource<Parameters>;
  const frame = useRef<HTMLDivElement>(null);
  const lastFocus = useRef<HTMLElement>(null);
  return (
    <Offstage isHidden={isHidden}>
      <Box
        ref={frame}
        tabIndex={-1}
        data-focus-scope
        inert={!isShown}
        onFocus={({ target }) => {
          lastFocus.current = target;
        }}
        onAnimationEnd={({ target, currentTarget }) => target === currentTarget && onRest()}
        sx={[layer, motion && route.transition ? moves[route.transition][motion] : {}]}
      >
        {isShown && <FocusReturn places={[lastFocus, frame]} />}
        <PageBackContext value={canGoBack ? () => router.pop() : undefined}>
          <PageErrorBoundary>
            <LoadedPage page={page} parameters={parameters} />
          </PageErrorBoundary>
        </PageBackContext>
      </Box>
    </Offstage>
  );
}

/** Keys and screen readers go on where they were in the page, unless they are elsewhere. */
function FocusReturn({ places }: { places: readonly RefObject<HTMLElement | null>[] }) {
  const latest = useRef(places);
  useEffect(() => {
    const { activeElement } = document;
    if (activeElement && activeElement !== document.body && !activeElement.closest("[inert]")) return;
    const place = latest.current.find(({ current }) => current?.isConnected);
    place?.current?.focus({ preventScroll: true });
  }, []);
  return null;
}

function LoadedPage({ page, parameters }: { page: PageSource<Parameters>; parameters: Parameters }) {
  const [View, setView] = useState(() => page.View);
  useEffect(() => {
    if (View) return NativeSplash.remove();
    const fail = (error: unknown) =>
      setView(() => {
        throw error; // where the error boundary hears it
      });
    page.load().then(() => setView(() => page.View), fail);
  }, [page, View]);
  return View && <View {...parameters} />;
}

const layer = {
  position: "absolute",
  inset: 0,
  isolation: "isolate", // nothing of this page rises above one that lies on it
  bgcolor: "background.default",
  outline: "none",
  // Mirroring leaves `translate` alone.
  "--aside": "100%",
  "[dir=rtl] &": { "--aside": "-100%" },
};

const aside = { translate: "var(--aside)" };
const unseen = { opacity: 0 };

const enter = (from: CSSObject) => ({ animation: `${keyframes({ from })} 150ms ${transitions.easing.easeOut} both` });
const leave = (to: CSSObject) => ({ animation: `${keyframes({ to })} 100ms ${transitions.easing.easeIn} both` });

const moves = {
  slide: { enter: enter(aside), leave: leave(aside) },
  fade: { enter: enter(unseen), leave: leave(unseen) },
} satisfies Record<TransitionType, unknown>;
