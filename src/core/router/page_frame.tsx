import { type CSSObject, keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { type RefObject, useEffect, useRef, useState } from "react";
import { Offstage } from "../state/offstage.tsx";
import { transitions } from "../theme/motion.ts";
import { PageBackContext } from "../widget/focus/back.ts";
import { NativeSplash } from "../widget/native_splash.ts";
import { BrokenPage, ErrorBoundary } from "./error_boundary.tsx";
import { useRouter } from "./go_router_notifer.ts";
import type { Parameters, Place } from "./locations.ts";
import type { PageSource } from "./page_source.ts";
import { routePages } from "./route_pages.tsx";
import type { RouteName, TransitionType } from "./route_table.ts";

interface Props {
  place: Place;
  /** True for the page that the user interacts with. */
  isShown: boolean;
  /** True when the page can't be seen at all. During a transition, two pages are visible. */
  isHidden: boolean;
  canGoBack: boolean;
  motion: "enter" | "leave" | undefined;
  onTransitionEnd: () => void;
}

/** Renders one page of a stack, with its enter and leave animations. */
export function PageFrame({
  place: { route, parameters },
  isShown,
  isHidden,
  canGoBack,
  motion,
  onTransitionEnd,
}: Props) {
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
        onAnimationEnd={({ target, currentTarget }) => target === currentTarget && onTransitionEnd()}
        sx={[layer, motion && route.transition ? animations[route.transition][motion] : {}]}
      >
        {isShown && <FocusReturn targets={[lastFocus, frame]} />}
        <PageBackContext value={canGoBack ? () => router.pop() : undefined}>
          <ErrorBoundary fallback={(error, retry) => <BrokenPage error={error} onRetry={retry} />}>
            <LoadedPage page={page} parameters={parameters} />
          </ErrorBoundary>
        </PageBackContext>
      </Box>
    </Offstage>
  );
}

/** Restores the focus to where it last was in the page, unless an element that is still usable has it. */
function FocusReturn({ targets }: { targets: readonly RefObject<HTMLElement | null>[] }) {
  const latest = useRef(targets);
  useEffect(() => {
    const { activeElement } = document;
    if (activeElement && activeElement !== document.body && !activeElement.closest("[inert]")) return;
    const target = latest.current.find(({ current }) => current?.isConnected);
    target?.current?.focus({ preventScroll: true });
  }, []);
  return null;
}

function LoadedPage({ page, parameters }: { page: PageSource<Parameters>; parameters: Parameters }) {
  const [View, setView] = useState(() => page.View);
  useEffect(() => {
    if (View) return NativeSplash.remove();
    const fail = (error: unknown) =>
      setView(() => {
        throw error; // the error boundary only catches what is thrown during a render
      });
    page.load().then(() => setView(() => page.View), fail);
  }, [page, View]);
  return View && <View {...parameters} />;
}

const layer = {
  position: "absolute",
  inset: 0,
  isolation: "isolate", // no z-index in this page can rise above the page on top of it
  bgcolor: "background.default",
  outline: "none",
  // The right-to-left mirroring of styles doesn't flip `translate`, so the direction is set here.
  "--aside": "100%",
  "[dir=rtl] &": { "--aside": "-100%" },
};

const offscreen = { translate: "var(--aside)" };
const transparent = { opacity: 0 };

const enter = (from: CSSObject) => ({ animation: `${keyframes({ from })} 150ms ${transitions.easing.easeOut} both` });
const leave = (to: CSSObject) => ({ animation: `${keyframes({ to })} 100ms ${transitions.easing.easeIn} both` });

const animations = {
  slide: { enter: enter(offscreen), leave: leave(offscreen) },
  fade: { enter: enter(transparent), leave: leave(transparent) },
} satisfies Record<TransitionType, unknown>;
