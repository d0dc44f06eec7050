import { platformProvider } from "../../platform/platform_provider.ts";
import { asyncProvider } from "../../state/provider.ts";

/** Whether the device is a television; a host that can't tell runs on none. */
export const isAndroidTvProvider = asyncProvider(async (ref) => {
  const { channels } = ref.watch(platformProvider);
  return (await channels.invoke("com.korvane.app/platform", "is_television").catch(() => false)) === true;
});
