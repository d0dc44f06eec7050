import type { HandlerContext } from "@connectrpc/connect";

/** Runs the action once the call's answer is on its way. */
export function afterAnswer({ signal }: HandlerContext, action: () => void) {
  const next = () => setImmediate(action);
  if (signal.aborted) next();
  else signal.addEventListener("abort", next, { once: true }); // the signal of a call ends with its answer
}
