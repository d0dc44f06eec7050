import { useEffect, useRef } from "react";
import { goBack } from "../widget/focus/back.ts";

/** Returns the location at which the browser opened the page. */
export const startLocation = () => (typeof location === "undefined" ? "/" : location.pathname + location.search);

const appEntryMarker = "the app";

/**
 * Keeps the app's location in the address bar, with one extra entry before it in the browser's history. Going back to
 * that entry, by any button, key or gesture, acts as the app's back key.
 */
export function useBrowserHistory(shown: string): void {
  const latest = useRef(shown);
  useEffect(() => {
    latest.current = shown;
    if (history.state !== appEntryMarker) history.pushState(appEntryMarker, "", shown);
    else history.replaceState(appEntryMarker, "", shown);
  }, [shown]);
  useEffect(() => {
    const onPopState = () => {
      if (history.state === appEntryMarker) return;
      history.pushState(appEntryMarker, "", latest.current);
      goBack();
    };
    window.addEventListener("popstate", onPopState);
    return () => window.removeEventListener("popstate", onPopState);
  }, []);
}
