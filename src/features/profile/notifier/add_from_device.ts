import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { addProfileNotifierProvider } from "./add_profile_notifier.ts";

type App = Pick<ProviderContainer, "read">;

export async function addFromClipboard(app: App): Promise<void> {
  const text = await app.read(platformProvider).device.readClipboard();
  await app.read(addProfileNotifierProvider.notifier).addClipboard(text ?? "");
}

/** Lets the user pick them. */
export async function addFromFiles(app: App): Promise<void> {
  const files = await app.read(platformProvider).device.pickFiles({ several: true });
  await app.read(addProfileNotifierProvider.notifier).addFiles(files ?? []);
}
