import { Activity, createContext, type ReactNode, useEffect, useLayoutEffect, useState } from "react";

/** Keeps the providers of hidden views alive. */
export class KeepAlive {
  isHidden = false;
  #releases: (() => void)[] = [];

  /** A view calls this as it unsubscribes. If it is only being hidden, `hold` subscribes in its place. */
  takeOver(hold: () => () => void): void {
    if (this.isHidden) this.#releases.push(hold());
  }

  release(): void {
    for (const end of this.#releases.splice(0)) end();
  }
}

export const KeepAliveContext = createContext<KeepAlive | null>(null);

/**
 * Hides views and later shows them as they were. Their effects, timers and animations pause meanwhile, but the
 * providers that they watch stay alive. It can't be nested.
 */
export function Offstage({ isHidden, children }: { isHidden: boolean; children: ReactNode }) {
  const [keepAlive] = useState(() => new KeepAlive());
  // React unsubscribes hidden views after this layout effect, and resubscribes shown ones before the effect below.
  useLayoutEffect(() => {
    keepAlive.isHidden = isHidden;
  }, [keepAlive, isHidden]);
  useEffect(() => {
    if (!isHidden) keepAlive.release();
  }, [keepAlive, isHidden]);
  useEffect(() => () => keepAlive.release(), [keepAlive]);
  return (
    <KeepAliveContext value={keepAlive}>
      <Activity mode={isHidden ? "hidden" : "visible"}>{children}</Activity>
    </KeepAliveContext>
  );
}
