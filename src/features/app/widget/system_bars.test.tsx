import { render } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { stub } from "../../../../testing/stub.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { ProviderScope } from "../../../core/state/react.tsx";
import { AppThemeProvider } from "../../../core/theme/theme_provider.tsx";
import { SystemBars } from "./system_bars.tsx";

test("the system bars are told of each new look of the page, once", () => {
  const device = createDevice();
  onTestFinished(() => device.close());
  const platform = device.connect();
  const app = new ProviderContainer({ overrides: [stub(platformProvider, () => platform)] });
  const page = (...[mode, locale]: ["light" | "black", "en" | "fa"]) => (
    <ProviderScope container={app}>
      <AppThemeProvider mode={mode} locale={locale}>
        <SystemBars />
      </AppThemeProvider>
    </ProviderScope>
  );
  const { rerender } = render(page("light", "en"));
  rerender(page("light", "fa"));
  rerender(page("black", "fa"));
  expect(device.recorded.systemBars).toEqual([
    { navigationBar: expect.stringMatching(/^#f/), darkIcons: true },
    { navigationBar: "#000000", darkIcons: false },
  ]);
});
