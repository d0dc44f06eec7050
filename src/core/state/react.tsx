import {
  createContext,
  type ReactNode,
  use,
  useCallback,
  useContext,
  useEffect,
  useRef,
  useSyncExternalStore,
} from "react";
import { sameValue } from "../utils/same_value.ts";
import type { ProviderContainer } from "./container.ts";
import { KeepAliveContext } from "./offstage.tsx";
import type { Provider } from "./provider.ts";

const ContainerContext = createContext<ProviderContainer | null>(null);

export function ProviderScope({ container, children }: { container: ProviderContainer; children: ReactNode }) {
  return <ContainerContext value={container}>{children}</ContainerContext>;
}

export function useContainer(): ProviderContainer {
  const container = useContext(ContainerContext);
  if (!container) throw new Error("the view stands outside of a ProviderScope");
  return container;
}

/** React may take this many milliseconds between rendering a view and subscribing it. */
const subscribeDelay = 1000;

/** Returns the state, or the part that `select` picks, and renders the view again when that changes. */
export function useWatch<T>(provider: Provider<T>): T;
export function useWatch<T, S>(provider: Provider<T>, select: (state: T) => S): S;
export function useWatch<T>(provider: Provider<T>, select?: (state: T) => unknown): unknown {
  const container = useContainer();
  const keepAlive = use(KeepAliveContext);
  const shown = useRef<{ value: unknown }>(null);
  const listen = useCallback(
    (rerender: () => void) => {
      const unsubscribe = container.listen(provider, rerender);
      return () => {
        keepAlive?.takeOver(() => container.listen(provider, () => {}));
        unsubscribe();
      };
    },
    [container, provider, keepAlive],
  );
  return useSyncExternalStore(listen, () => {
    const state = container.read(provider, subscribeDelay);
    const value = select ? select(state) : state;
    if (!shown.current || !sameValue(shown.current.value, value)) shown.current = { value };
    return shown.current.value;
  });
}

/** Calls the listener on every change while the view is shown. */
export function useListen<T>(provider: Provider<T>, listener: (previous: T | undefined, next: T) => void): void {
  const container = useContainer();
  const latest = useRef(listener);
  useEffect(() => {
    latest.current = listener;
  });
  useEffect(
    () => container.listen(provider, (previous, next) => latest.current(previous, next)),
    [container, provider],
  );
}
