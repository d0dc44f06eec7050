import { createContext, useEffect, useRef } from "react";

const handlers: (() => void)[] = [];

/** The back key or gesture. It is for what opened last: a menu, a sheet, a dialog, in the end the pages. */
export function goBack(): void {
  handlers.at(-1)?.();
}

/** Leads from a page to the one below, if there is one. */
export const PageBackContext = createContext<(() => void) | undefined>(undefined);

/** Takes the back key while it is open. */
export function useBack(handler: () => void, isOpen = true): void {
  const latest = useRef(handler);
  useEffect(() => {
    latest.current = handler;
  });
  useEffect(() => {
    if (!isOpen) return;
    const handle = () => latest.current();
    handlers.push(handle);
    return () => void handlers.splice(handlers.indexOf(handle), 1);
  }, [isOpen]);
}
