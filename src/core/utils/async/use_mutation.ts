import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";

/** The state of one action that the user started. */
type AsyncMutation =
  { readonly kind: "idle" | "inProgress" | "succeeded" } | { readonly kind: "failed"; readonly error: unknown };

interface Callbacks {
  readonly onSuccess?: () => void;
  readonly onFailure?: (error: unknown) => void;
}

/** The callbacks run once the view shows the outcome, or even when it is gone by then. */
export function useMutation(callbacks: Callbacks = {}): {
  readonly state: AsyncMutation;
  /** Ignored while the action is in progress. */
  readonly start: (action: () => Promise<unknown>) => void;
} {
  const [state, setState] = useState<AsyncMutation>({ kind: "idle" });
  const isRunning = useRef(false);
  const latest = useRef(callbacks);
  useLayoutEffect(() => {
    latest.current = callbacks;
  });

  const start = useCallback(async (action: () => Promise<unknown>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setState({ kind: "inProgress" });
    const outcome: AsyncMutation = await action().then(
      () => ({ kind: "succeeded" }),
      (error: unknown) => ({ kind: "failed", error }),
    );
    isRunning.current = false;
    flushSync(() => setState(outcome));
    if (outcome.kind === "failed") latest.current.onFailure?.(outcome.error);
    else latest.current.onSuccess?.();
  }, []);
  return { state, start };
}
