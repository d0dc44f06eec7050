import { useEffect, useMemo, useRef, useState } from "react";
import { useContainer } from "../../../core/state/react.tsx";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { createShareMaker, type ShareResult } from "./share_maker.ts";
import { openSecret, type StealthOptions } from "./stealth_options.ts";

/** What the options make of the text. While they change, the last result stays and isn't `isCurrent`. */
export function useShareResult(
  source: string | undefined,
  options: StealthOptions,
): { readonly result: ShareResult | undefined; readonly isCurrent: boolean } {
  const app = useContainer();
  const make = useMemo(
    () => (source === undefined ? undefined : createShareMaker(app.read(korvaneCoreServiceProvider), source)),
    [app, source],
  );
  const [made, setMade] = useState<{ readonly options: StealthOptions; readonly result: ShareResult }>();
  const typed = JSON.stringify([options.lockPassword, openSecret(options), options.carriers]);
  const lastTyped = useRef(typed);
  useEffect(() => {
    if (!make) return;
    let isWanted = true;
    const start = async () => {
      const result = await make(options);
      if (isWanted) setMade({ options, result });
    };
    const timer = setTimeout(start, typed === lastTyped.current ? 0 : 350); // not for every key
    lastTyped.current = typed;
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [make, options, typed]);
  return { result: made?.result, isCurrent: made?.options === options };
}
