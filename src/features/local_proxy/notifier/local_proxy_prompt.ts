import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** In the proxy mode nothing goes through the app by itself, so whoever picks it is told how to use the proxy. */
export const localProxyPromptProvider = provider((ref) => {
  ref.listen(ConfigOptions.serviceModeInUse, (_, mode) => {
    if (mode === "proxy" && !ref.read(ConfigOptions.hideLocalProxyOnPick)) {
      void ref.read(dialogNotifierProvider).showLocalProxy({ onPick: true });
    }
  });
});
