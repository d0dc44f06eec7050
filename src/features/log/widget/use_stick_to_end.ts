import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";

/** Closer to the end than this still means there. */
const tolerance = 24;

/** Keeps the page at its end while its content changes, until the user scrolls away from there. */
export function useStickToEnd(rows: readonly unknown[]): RefObject<HTMLDivElement | null> {
  const content = useRef<HTMLDivElement>(null);
  const isAtEnd = useRef(true);
  useEffect(() => {
    const page = content.current?.closest("main");
    if (!content.current || !page) return;
    let height = page.scrollHeight;
    const onScroll = () => {
      // When the content has changed, too, it wasn't the user who left the end.
      const isUser = page.scrollHeight === height;
      height = page.scrollHeight;
      if (isUser) isAtEnd.current = height - page.clientHeight - page.scrollTop < tolerance;
    };
    const sizes = new ResizeObserver(() => {
      height = page.scrollHeight;
      if (isAtEnd.current) scrollToEnd(page);
    });
    sizes.observe(content.current);
    sizes.observe(page);
    page.addEventListener("scroll", onScroll, { passive: true });
    return () => {
      sizes.disconnect();
      page.removeEventListener("scroll", onScroll);
    };
  }, []);
  // Where as many rows go as come, no size changes.
  useLayoutEffect(() => {
    const page = content.current?.closest("main");
    if (rows.length > 0 && isAtEnd.current && page) scrollToEnd(page);
  }, [rows]);
  return content;
}

const scrollToEnd = (page: Element) => page.scrollTo({ top: page.scrollHeight, behavior: "instant" });
