import { type RefObject, useLayoutEffect, useState } from "react";

/** An item that is to stay where the user sees it. */
interface Anchor {
  readonly cell: HTMLElement;
  readonly index: number;
  /** Pixels from the window's upper edge. */
  readonly top: number;
}

/**
 * With another number of columns all items get other places, so the list scrolls to where the user was. Until it is
 * there, this gives the index of the item that it has to keep drawn.
 */
export function useAnchor(
  list: RefObject<HTMLElement | null>,
  scroller: RefObject<HTMLElement | null>,
  columns: number,
): number | undefined {
  const [known, setKnown] = useState(columns);
  const [anchor, setAnchor] = useState<Anchor>();
  // While rendering, since an effect would find the new places.
  if (known !== columns) {
    setKnown(columns);
    setAnchor(anchorIn(list.current, scroller.current));
  }
  useLayoutEffect(() => {
    const { current } = scroller;
    if (!anchor || !current) return;
    // Before the next frame, but not within React's commit: the lists draw at once when they hear of a scroll.
    queueMicrotask(() => {
      scrollBackTo(anchor, current);
      setAnchor(undefined);
    });
  }, [anchor, scroller]);
  return anchor?.index;
}

/** The item that shows the focus, or else the one at the upper edge; none if the user looks at something else. */
function anchorIn(list: HTMLElement | null, scroller: HTMLElement | null): Anchor | undefined {
  if (!list || !scroller) return undefined;
  const edge = scroller.getBoundingClientRect().top;
  const cells = [...list.querySelectorAll<HTMLElement>(":scope > li")];
  const isCut = list.getBoundingClientRect().top < edge;
  const cell =
    cells.find((each) => each.querySelector(":focus-visible")) ??
    cells.find((each) => isCut && each.getBoundingClientRect().bottom > edge);
  return cell && { cell, index: Number(cell.dataset.index), top: cell.getBoundingClientRect().top };
}

function scrollBackTo({ cell, top }: Anchor, scroller: HTMLElement) {
  scroller.scrollTop += cell.getBoundingClientRect().top - top;
  cell.querySelector(":focus-visible")?.scrollIntoView({ block: "nearest" }); // the window may be lower now
  // The browser tells of it a frame later, and any list in here that measures a row until then would scroll back.
  scroller.dispatchEvent(new Event("scroll"));
}
