import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { localePreferencesProvider } from "../localization/locale_preferences.ts";
import { SnackBarHost } from "../notification/snack_bar_host.tsx";
import { platformProvider } from "../platform/platform_provider.ts";
import type { ProviderContainer } from "../state/container.ts";
import { ProviderScope, useWatch } from "../state/react.tsx";
import { themePreferencesProvider } from "../theme/theme_preferences.ts";
import { AppThemeProvider } from "../theme/theme_provider.tsx";
import { NativeSplash } from "../widget/native_splash.ts";
import { dbProvider } from "./db_provider.ts";
import { wipeDatabase } from "./wipe_database.ts";
import { WipePrompt } from "./wipe_prompt.tsx";

/** Shows why the database can't be opened, in place of the app, until it opens or the user has let it be replaced. */
export async function askWipeDb(app: ProviderContainer, error: unknown): Promise<void> {
  NativeSplash.remove();
  const place = document.body.appendChild(document.createElement("div"));
  const root = createRoot(place);
  await new Promise<void>((resolve) =>
    root.render(
      <ProviderScope container={app}>
        <Themed>
          <WipePrompt
            error={error}
            reopen={() => app.read(dbProvider).open()}
            wipe={() => replaceDatabase(app)}
            onOpened={resolve}
          />
        </Themed>
      </ProviderScope>,
    ),
  );
  root.unmount();
  place.remove();
}

function Themed({ children }: { children: ReactNode }) {
  return (
    <AppThemeProvider mode={useWatch(themePreferencesProvider)} locale={useWatch(localePreferencesProvider)}>
      <SnackBarHost>{children}</SnackBarHost>
    </AppThemeProvider>
  );
}

/** Only what still can't be opened is wiped: the user may have made room since they were asked. */
async function replaceDatabase(app: ProviderContainer) {
  const db = app.read(dbProvider);
  try {
    await db.open();
  } catch {
    await wipeDatabase(app.read(platformProvider), db.path);
    await db.open();
  }
}
