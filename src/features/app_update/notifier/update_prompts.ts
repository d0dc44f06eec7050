import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import { appUpdateNotifierProvider } from "./app_update_notifier.ts";
import { upgraderProvider } from "./upgrader.ts";

/** The user connects first. */
const checkDelay = 20_000;

/** Offers what the app's own update check finds, once after the start. */
export const updateCheckPromptProvider = provider((ref) => {
  const timer = setTimeout(async () => {
    const newVersion = await ref.read(appUpdateNotifierProvider.notifier).checkOnStart();
    if (!newVersion) return;
    const { presentVersion } = await ref.read(appInfoProvider.future);
    await ref
      .read(dialogNotifierProvider)
      .showNewVersion({ currentVersion: presentVersion, newVersion, canIgnore: true });
  }, checkDelay);
  ref.onDispose(() => clearTimeout(timer));
});

/** Offers the store's newer version, once after the start. */
export const storePromptProvider = provider((ref) => {
  const upgrader = ref.watch(upgraderProvider);
  void upgrader?.newerVersion().then(async (newVersion) => {
    if (!newVersion || !ref.isCurrent) return;
    const load = () => import("../widget/store_update_dialog.tsx");
    const versions = { currentVersion: upgrader.installedVersion, newVersion };
    if (await ref.read(dialogNotifierProvider)._show(load, versions)) await upgrader.openListing();
  });
});
