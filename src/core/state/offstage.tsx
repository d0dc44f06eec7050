import { Activity, createContext, type ReactNode, useEffect, useLayoutEffect, useState } from "react";

/** Goes on with what views watched while these are out of sight. */
export class Keeper {
  isHidden = false;
  #kept: (() => void)[] = [];

  /** A view ends its listening, maybe only for now; `hold` returns what ends the hold. */
  takeOver(hold: () => () => void): void {
    if (this.isHidden) this.#kept.push(hold());
  }

  release(): void {
    for (const end of this.#kept.splice(0)) end();
  }
}

export const KeeperContext = createContext<Keeper | null>(null);

/**
 * Views that go out of sight and come back as they were. Meanwhile their effects, timers and animations rest, but what
 * they watch lives on. One can't stand inside another.
 */
export function Offstage({ isHidden, children }: { isHidden: boolean; children: ReactNode }) {
  const [keeper] = useState(() => new Keeper());
  // React ends the listening of hidden views after this, and has shown ones listen again before the next.
  useLayoutEffect(() => {
    keeper.isHidden = isHidden;
  }, [keeper, isHidden]);
  useEffect(() => {
    if (!isHidden) keeper.release();
  }, [keeper, isHidden]);
  useEffect(() => () => keeper.release(), [keeper]);
  return (
    <KeeperContext value={keeper}>
      <Activity mode={isHidden ? "hidden" : "visible"}>{children}</Activity>
    </KeeperContext>
  );
}
