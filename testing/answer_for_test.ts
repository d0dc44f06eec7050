import type { ReactElement } from "react";
import { overlaysProvider } from "../src/core/router/overlays.ts";
import type { ProviderContainer } from "../src/core/state/container.ts";

/** What a dialog or sheet was given. */
export type DialogProps = Readonly<Record<string, unknown>>;

/** A user who answers everything that the app opens over its pages. */
export function answerForTest(app: ProviderContainer, answer: (dialog: DialogProps) => unknown): void {
  const seen = new Set<number>();
  app.read(overlaysProvider).all.subscribe(async (overlays) => {
    const top = overlays.at(-1);
    if (!top || seen.has(top.id)) return;
    seen.add(top.id);
    const { close, ...dialog } = (top.content as ReactElement<{ close: (answer: unknown) => void }>).props;
    close(await answer(dialog));
  });
}
