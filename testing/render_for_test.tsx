import { render } from "@testing-library/react";
import type { ReactNode } from "react";
import { OverlayHost } from "../src/core/router/overlay_host.tsx";
import type { ProviderContainer } from "../src/core/state/container.ts";
import { ProviderScope } from "../src/core/state/react.tsx";

/** Shows a view of the app, and the dialogs and sheets that open over it. */
export const renderForTest = (app: ProviderContainer, view?: ReactNode) =>
  render(
    <ProviderScope container={app}>
      {view}
      <OverlayHost />
    </ProviderScope>,
  );
