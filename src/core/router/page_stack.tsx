import { useState } from "react";
import type { Stack } from "./go_router_notifer.ts";
import type { Place } from "./locations.ts";
import { PageFrame } from "./page_frame.tsx";

interface Props {
  pages: Stack;
  isHidden?: boolean;
  /** Whether another stack lies on this one. */
  isCovered?: boolean;
  /** Whether this stack lies on another one, so that its first page leads back, too. */
  isAbove?: boolean;
}

interface Shown {
  readonly pages: Stack;
  readonly isHidden: boolean;
  readonly transition?: Transition | undefined;
}

/** While one page moves over another, both are seen. */
interface Transition {
  readonly before: Place | undefined;
  readonly isEntering: boolean;
}

/** Pages that lie on each other. Those below stay as they were left. */
export function PageStack({ pages, isHidden = false, isCovered = false, isAbove = false }: Props) {
  const [shown, setShown] = useState<Shown>({ pages, isHidden });
  if (shown.pages !== pages || shown.isHidden !== isHidden) {
    const isSeen = !isHidden && !shown.isHidden;
    setShown({ pages, isHidden, transition: isSeen ? transitionBetween(shown.pages, pages) : undefined });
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
      onRest={() => setShown({ pages, isHidden })}
    />
  ));
}

function transitionBetween(from: Stack, to: Stack): Transition | undefined {
  const before = from.at(-1);
  const top = to.at(-1);
  const isEntering = !!top && !has(from, top);
  const moving = isEntering ? top : before;
  const isMove = before?.location !== top?.location && moving?.route.transition;
  return isMove ? { before, isEntering } : undefined;
}

/** A page that has left its stack is still seen: under the one that enters, or over the one that it uncovers. */
function layersOf(pages: Stack, { before, isEntering }: Partial<Transition> = {}): Stack {
  if (!before || has(pages, before)) return pages;
  return isEntering ? [...pages.slice(0, -1), before, ...pages.slice(-1)] : [...pages, before];
}

const has = (pages: Stack, { location }: Place) => pages.some((page) => page.location === location);
