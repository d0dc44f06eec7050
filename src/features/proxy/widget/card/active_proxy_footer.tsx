import { lazy, Suspense, useEffect, useState } from "react";
import { useWatch } from "../../../../core/state/react.tsx";
import { NotResponding } from "../../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../../connection/notifier/connection_notifier.ts";
import type { ActiveProxyCardData } from "../../model/active_proxy_card_data.ts";
import { activeProxyCardProvider } from "../../notifier/active_proxy_card.ts";

const ActiveProxyCardView = lazy(() => import("./active_proxy_card.tsx"));

/** The way of the traffic while the tunnel runs and responds; nothing otherwise. */
export function ActiveProxyFooter() {
  const isRunning = useWatch(
    connectionNotifierProvider,
    ({ value }) => !!value?.isRunning && !(value instanceof NotResponding),
  );
  const card = useSteady(useWatch(activeProxyCardProvider), isRunning);
  return (
    card && (
      <Suspense>
        <ActiveProxyCardView card={card} />
      </Suspense>
    )
  );
}

/** The last data stays for a moment when there is none, such as while the core reloads. */
function useSteady(data: ActiveProxyCardData | null, isRunning: boolean) {
  const [held, setHeld] = useState<ActiveProxyCardData | null>(null);
  const next = isRunning ? (data ?? held) : null;
  if (next !== held) setHeld(next);
  const isGap = !data && held !== null;
  useEffect(() => {
    if (!isGap) return;
    const timer = setTimeout(() => setHeld(null), 1500);
    return () => clearTimeout(timer);
  }, [isGap]);
  return next;
}
