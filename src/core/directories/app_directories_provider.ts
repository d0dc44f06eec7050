import { platformProvider } from "../platform/platform_provider.ts";
import { asyncProvider } from "../state/provider.ts";

/** Start-up waits for it; from then on its value is there. */
export const appDirectoriesProvider = asyncProvider((ref) => ref.watch(platformProvider).files.directories());
