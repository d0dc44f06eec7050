import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { asText, optional } from "../../../core/preferences/stored_form.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider, provider } from "../../../core/state/provider.ts";
import { isJsonObject, tryParseJson } from "../../../core/utils/plain_json.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";

const asJson = asText(
  (text) => {
    const json = tryParseJson(text);
    return isJsonObject(json) ? new SingboxConfigOption(json) : null;
  },
  (options) => JSON.stringify(options.toJson()),
);

/** The options are stored because the tunnel outlives the page, and protected because they hold passwords. */
const stored = new PreferencesEntry("running_options", null, {
  form: optional(asJson),
  area: "protected",
  isQuiet: true,
});

/**
 * The options that the tunnel runs with, or ran with last; none before its first start. The stored options are only the
 * user's wish: a profile adds to them, and the core may refuse them.
 */
class RunningOptions extends Notifier<SingboxConfigOption | null> {
  build(): SingboxConfigOption | null {
    return stored.read(this.ref.watch(sharedPreferencesProvider, requireValue));
  }

  /** Each start and reload is news, even with equal options. */
  isSame = Object.is;

  /** Only the connection repository knows when the core has taken options over. */
  record(options: SingboxConfigOption): void {
    this.state = options;
    void stored.write(requireValue(this.ref.read(sharedPreferencesProvider)), options);
  }
}

export const runningOptionsProvider = notifierProvider(() => new RunningOptions());

/** The hop that the tunnel is chained through, whether the user or the profile has asked for it. */
export const runningChainStatusProvider = provider(
  (ref): ChainStatus => ref.watch(runningOptionsProvider)?.chainStatus ?? "off",
);

/** The engine of that hop; it means nothing while there is no hop. */
export const runningChainModeProvider = provider(
  (ref): ChainMode => ref.watch(runningOptionsProvider)?.chainModeInUse ?? "warp",
);
