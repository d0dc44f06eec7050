import { useCallback, useState } from "react";

/** How many columns of that width the page has room for, and the `ref` for an element on the page. */
export function usePageColumns(columnWidth: number) {
  const [columns, setColumns] = useState(1);
  const ref = useCallback(
    (element: HTMLElement) => {
      const page = element.closest("main");
      if (!page) return;
      const count = () => {
        const width = page.offsetWidth; // none while the page lies below another one
        if (width > 0) setColumns(Math.max(1, Math.floor(width / columnWidth)));
      };
      count();
      const observer = new ResizeObserver(count);
      observer.observe(page);
      return () => observer.disconnect();
    },
    [columnWidth],
  );
  return [columns, ref] as const;
}
