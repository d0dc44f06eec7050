import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { AutoSelectionResult } from "../model/auto_selection.ts";

class AutoSelectionLoading extends Notifier<boolean> {
  #running = 0;

  build(): boolean {
    return false;
  }

  async doAsync(task: () => Promise<void>): Promise<void> {
    this.#running++;
    this.state = true;
    try {
      await task();
    } finally {
      this.#running--;
      this.state = this.#running > 0;
    }
  }
}

/** Whether apps are being selected automatically at this moment. */
export const autoSelectionLoadingProvider = notifierProvider(() => new AutoSelectionLoading());

type Issue = Exclude<AutoSelectionResult, "success">;

class AutoSelectionIssue extends Notifier<Issue | null> {
  build(): Issue | null {
    return null;
  }

  update(result: AutoSelectionResult | null): void {
    this.state = result === "success" ? null : result;
  }
}

/** Why the last automatic selection came to nothing. */
export const autoSelectionIssueProvider = notifierProvider(() => new AutoSelectionIssue());
