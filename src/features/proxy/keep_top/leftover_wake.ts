import { Preferences } from "../../../core/preferences/preferences.ts";
import { provider } from "../../../core/state/provider.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";

/** The tunnel outlives the app: if that ended while all proxies were woken, the stored choice is put back in force. */
export const leftoverWakeProvider = provider((ref) => {
  let isLeftOver = ref.read(Preferences.allProxiesWoken);
  const restore = async () => {
    if (!isLeftOver || !ref.read(serviceRunningProvider)) return;
    isLeftOver = false;
    const profile = await ref.read(activeProfileProvider.future);
    if (profile) await ref.read(keepTopNotifierProvider.notifier).restore(profile);
  };
  ref.listen(serviceRunningProvider, restore);
  void restore();
});
