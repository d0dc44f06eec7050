import { bottomSheetsNotifierProvider } from "../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import type { ProviderContainer } from "../../core/state/container.ts";

/** What each shortcut does. Only pasting has keys: those of the others differ from desktop to desktop. */
export const intents = {
  PasteIntent: (app) => app.read(bottomSheetsNotifierProvider).showAddProfile({ paste: true }),
  CloseWindowIntent: async (app) => (await windowOf(app)).hide(),
  QuitAppIntent: async (app) => (await windowOf(app)).exit(),
  OpenSettingsIntent: async () => {},
} satisfies Record<string, (app: ProviderContainer) => Promise<void>>;

async function windowOf(app: ProviderContainer) {
  const { windowNotifierProvider } = await import("../window/notifier/window_notifier.ts");
  return app.read(windowNotifierProvider.notifier);
}
