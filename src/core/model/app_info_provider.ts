import { platformProvider } from "../platform/platform_provider.ts";
import { asyncProvider } from "../state/provider.ts";
import { AppInfoEntity, type Release, releases } from "./app_info_entity.ts";

/** Start-up waits for it; from then on its value is there. */
export const appInfoProvider = asyncProvider(async (ref) => {
  const release = import.meta.env.VITE_RELEASE;
  return new AppInfoEntity(
    await ref.watch(platformProvider).device.info(),
    release in releases ? (release as Release) : "general",
    import.meta.env.PROD ? "prod" : "dev",
  );
});
