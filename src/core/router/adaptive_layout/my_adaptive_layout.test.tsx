import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { english } from "../../localization/translations.ts";
import { translationsProvider } from "../../localization/translations_provider.ts";
import type { Platform } from "../../platform/platform.ts";
import { platformProvider } from "../../platform/platform_provider.ts";
import { ProviderContainer } from "../../state/container.ts";
import { ProviderScope } from "../../state/react.tsx";
import { goBack } from "../../widget/back.ts";
import { MyAdaptiveLayout } from "./my_adaptive_layout.tsx";

test("taps and the back key lead through the branches, and from home out of the app", () => {
  const moves: unknown[] = [];
  const platform = { channels: { invoke: async (_: string, method: string) => moves.push(method) } };
  const container = new ProviderContainer({
    overrides: [
      platformProvider.overrideWith(() => ({ build: () => platform as unknown as Platform })),
      translationsProvider.overrideWith(() => ({ build: () => english })),
    ],
  });
  const pop = () => moves.push("pop");
  const show = (currentIndex: number, { canPop = false, isMobile = false } = {}) => (
    <ProviderScope container={container}>
      <MyAdaptiveLayout
        shell={{ currentIndex, canPop, pop, goBranch: (...move) => moves.push(move) }}
        isMobile={isMobile}
        showProfiles={false}
      >
        page
      </MyAdaptiveLayout>
    </ProviderScope>
  );
  const { rerender } = render(show(2));
  const made = (move: () => void) => {
    moves.length = 0;
    act(move);
    return moves;
  };
  expect(made(() => fireEvent.click(screen.getByText("Settings")))).toEqual([[1, { toInitialLocation: false }]]);
  expect(made(() => fireEvent.click(screen.getByText("Logs")))).toEqual([[2, { toInitialLocation: true }]]);
  expect(made(goBack)).toEqual([[0, { toInitialLocation: false }]]);
  rerender(show(2, { canPop: true }));
  expect(made(goBack)).toEqual(["pop"]);
  rerender(show(0));
  expect(made(goBack)).toEqual(["toBack"]);
  rerender(show(2, { isMobile: true })); // left over from the wide layout
  expect(screen.getByText("Home").closest("button")).toHaveAttribute("aria-current", "page");
});
