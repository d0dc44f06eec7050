import { useState } from "react";
import type { Stack } from "./go_router_notifer.ts";
import type { Place } from "./locations.ts";
import { PageFrame } from "./page_frame.tsx";

interface Props {
  pages: Stack;
  isHidden?: boolean;
  /** True when another stack covers this one. */
  isCovered?: boolean;
  /** True when this stack covers another one, so that its first page can go back, too. */
  isAbove?: boolean;
}

interface Shown {
  readonly pages: Stack;
  readonly isHidden: boolean;
  readonly transition?: Transition | undefined;
}

/** During a transition, both the previous top page (`before`) and the new one are visible. */
interface Transition {
  readonly before: Place | undefined;
  readonly isEntering: boolean;
}

/** Renders a stack of pages. The covered pages stay mounted and keep their state. */
export function PageStack({ pages, isHidden = false, isCovered = false, isAbove = false }: Props) {
  const [shown, setShown] = useState<Shown>({ pages, isHidden });
  if (shown.pages !== pages || shown.isHidden !== isHidden) {
    const staysVisible = !isHidden && !shown.isHidden;
    setShown({ pages, isHidden, transition: staysVisible ? transitionBetween(shown.pages, pages) : undefined });
  }
  const { before, isEntering } = shown.transition ?? {};
  const top = pages.at(-1);
  const moving = isEntering ? top : before;

  return layersOf(pages, shown.transition).map((place) => (
    <PageFrame
      key={place.location}
      place={place}
      isShown={!isHidden && !isCovered && place === top}
      canGoBack={isAbove || place !== pages[0]}
      isHidden={isHidden || (place !== top && place.location !== before?.location)}
      motion={place === moving ? (isEntering ? "enter" : "leave") : undefined}
      onTransitionEnd={() => setShown({ pages, isHidden })}
    />
  ));
}

function transitionBetween(from: Stack, to: Stack): Transition | undefined {
  const before = from.at(-1);
  const top = to.at(-1);
  const isEntering = !!top && !has(from, top);
  const moving = isEntering ? top : before;
  const isAnimated = before?.location !== top?.location && moving?.route.transition;
  return isAnimated ? { before, isEntering } : undefined;
}

/**
 * Returns the pages to draw. A page that has left the stack is still drawn until its transition ends: below the page
 * that enters, or above the page that it uncovers.
 */
function layersOf(pages: Stack, { before, isEntering }: Partial<Transition> = {}): Stack {
  if (!before || has(pages, before)) return pages;
  return isEntering ? [...pages.slice(0, -1), before, ...pages.slice(-1)] : [...pages, before];
}

const has = (pages: Stack, { location }: Place) => pages.some((page) => page.location === location);
