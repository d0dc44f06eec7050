import { useEffect, useRef } from "react";
import { goBack } from "../widget/back.ts";

/** Where the browser opened the page. */
export const startLocation = () => (typeof location === "undefined" ? "/" : location.pathname + location.search);

const entryOfApp = "the app";

/**
 * Keeps the app's location in the address bar, and one more entry below it in the browser's history: going back there,
 * by whatever button, key or gesture, is the app's back key.
 */
export function useBrowserHistory(shown: string): void {
  const latest = useRef(shown);
  useEffect(() => {
    latest.current = shown;
    if (history.state !== entryOfApp) history.pushState(entryOfApp, "", shown);
    else history.replaceState(entryOfApp, "", shown);
  }, [shown]);
  useEffect(() => {
    const onPopState = () => {
      if (history.state === entryOfApp) return;
      history.pushState(entryOfApp, "", latest.current);
      goBack();
    };
    window.addEventListener("popstate", onPopState);
    return () => window.removeEventListener("popstate", onPopState);
  }, []);
}
