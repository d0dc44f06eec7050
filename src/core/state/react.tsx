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
import { KeeperContext } from "./offstage.tsx";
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

/** React may take this long from drawing a view to letting it listen. */
const untilListening = 1000;

/** The state, or the part of it that `select` picks; the view is drawn again when that has changed. */
export function useWatch<T>(provider: Provider<T>): T;
export function useWatch<T, S>(provider: Provider<T>, select: (state: T) => S): S;
export function useWatch<T>(provider: Provider<T>, select?: (state: T) => unknown): unknown {
  const container = useContainer();
  const keeper = use(KeeperContext);
  const shown = useRef<{ value: unknown }>(null);
  const listen = useCallback(
    (redraw: () => void) => {
      const end = container.listen(provider, redraw);
      return () => {
        keeper?.takeOver(() => container.listen(provider, () => {}));
        end();
      };
    },
    [container, provider, keeper],
  );
  return useSyncExternalStore(listen, () => {
    const state = container.read(provider, untilListening);
    const value = select ? select(state) : state;
    if (!shown.current || !sameValue(shown.current.value, value)) shown.current = { value };
    return shown.current.value;
  });
}

/** Calls back on every change while the view is shown. */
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
