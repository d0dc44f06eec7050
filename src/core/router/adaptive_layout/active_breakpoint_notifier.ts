import { Notifier } from "../../state/notifier.ts";
import { notifierProvider, provider } from "../../state/provider.ts";
import type { Breakpoints } from "./breakpoint.ts";

/** Holds the breakpoint that the app view last reported, or null before its first frame. */
export class ActiveBreakpointNotifier extends Notifier<Breakpoints | null> {
  build(): Breakpoints | null {
    return null;
  }

  update(breakpoint: Breakpoints): void {
    this.state = breakpoint;
  }
}

export const activeBreakpointNotifierProvider = notifierProvider(() => new ActiveBreakpointNotifier());

export const isMobileBreakpointProvider = provider(
  (ref) => {
    const breakpoint = ref.watch(activeBreakpointNotifierProvider);
    return breakpoint && breakpoint === "mobile";
  },
  { disposeDelay: 0 },
);
