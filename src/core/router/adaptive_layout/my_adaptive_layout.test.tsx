import { act, fireEvent, render, renderHook, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../localization/translations.ts";
import { translationsProvider } from "../../localization/translations_provider.ts";
import { ProviderContainer } from "../../state/container.ts";
import { ProviderScope } from "../../state/react.tsx";
import { PlatformUtils } from "../../utils/device/platform_utils.ts";
import { useBreakpoint } from "./breakpoint.ts";
import { MyAdaptiveLayout } from "./my_adaptive_layout.tsx";

test("taps lead through the branches, and to the first page of the current one", () => {
  const moves: unknown[] = [];
  const container = new ProviderContainer({
    overrides: [stub(translationsProvider, () => english)],
  });
  const show = (currentIndex: number, isMobile = false) => (
    <ProviderScope container={container}>
      <MyAdaptiveLayout
        shell={{ currentIndex, goBranch: (...move) => moves.push(move) }}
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
  rerender(show(2, true)); // left over from the wide layout
  expect(screen.getByText("Home").closest("button")).toHaveAttribute("aria-current", "page");
});

test("on an unfolded phone the keyboard doesn't change the layout", () => {
  const container = new ProviderContainer({
    overrides: [stub(PlatformUtils.foldable, () => true)],
  });
  const { result } = renderHook(useBreakpoint, {
    wrapper: ({ children }) => <ProviderScope container={container}>{children}</ProviderScope>,
  });
  const layoutAt = (innerWidth: number, innerHeight: number) => {
    act(() => void Object.assign(window, { innerWidth, innerHeight }).dispatchEvent(new Event("resize")));
    return result.current;
  };
  expect(layoutAt(700, 840)).toBe("mobile");
  expect(layoutAt(700, 420)).toBe("mobile");
  expect(layoutAt(840, 420)).toBe("desktop");
});
