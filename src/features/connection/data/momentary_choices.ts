import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";

export interface MomentaryChoices {
  readonly profileId: string;
  readonly choices: UserOverride;
}

/** Choices that an open dialog lays over a profile's stored ones. They are never stored, and end with the page. */
class MomentaryChoicesNotifier extends Notifier<MomentaryChoices | null> {
  build(): MomentaryChoices | null {
    return null;
  }

  set(choices: MomentaryChoices | null): void {
    this.state = choices;
  }
}

export const momentaryChoicesProvider = notifierProvider(() => new MomentaryChoicesNotifier());
