import { type RefObject, useEffect, useRef } from "react";

/** Closer to the end than this still means there. */
const tolerance = 24;

/** Keeps the page at its end while its content grows, until the user scrolls away from there. */
export function useStickToEnd(): RefObject<HTMLDivElement | null> {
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
      if (isAtEnd.current) page.scrollTo({ top: height, behavior: "instant" });
    });
    sizes.observe(content.current);
    sizes.observe(page);
    page.addEventListener("scroll", onScroll, { passive: true });
    return () => {
      sizes.disconnect();
      page.removeEventListener("scroll", onScroll);
    };
  }, []);
  return content;
}
