import type { JsonObject } from "@bufbuild/protobuf";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import type { Ref } from "../../../core/state/element.ts";
import { provider } from "../../../core/state/provider.ts";
import { failure, type Result, success } from "../../../core/utils/result.ts";
import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { applyProfileOverride } from "../../profile/data/apply_profile_override.ts";
import { type ConfigOptionFailure, ConfigOptionUnexpectedFailure } from "../model/config_option_failure.ts";
import { finishOptions, userOptionsProvider } from "./core_options.ts";
import { optionTable } from "./option_table.ts";

export class ConfigOptionRepository {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** The options that the core receives for a profile with this override. */
  async fullOptionsOverrided(override: string | null): Promise<Result<SingboxConfigOption, ConfigOptionFailure>> {
    try {
      const own = await this.#ref.read(userOptionsProvider.future);
      const options = { ...applyProfileOverride(own, override), ...this.#kept(own) };
      return success(finishOptions(options, this.#ref.read(optionTable.killSwitchCustomRouting)));
    } catch (error) {
      return failure(new ConfigOptionUnexpectedFailure(error));
    }
  }

  /** What no profile can overrule: the hop that every screen shows, and a test address of the user's own. */
  #kept(own: JsonObject): JsonObject {
    const preferences = requireValue(this.#ref.read(sharedPreferencesProvider));
    const hasOwnTestUrl = optionTable.connectionTestUrl.entry.read(preferences, () => "") !== "";
    const { "chain-status": status, "extra-security": extraSecurity, "connection-test-url": testUrl } = own;
    return {
      ...(status !== "off" && { "chain-status": status, "extra-security": extraSecurity }),
      ...(hasOwnTestUrl && { "connection-test-url": testUrl }),
    } as JsonObject;
  }
}

export const configOptionRepositoryProvider = provider((ref) => new ConfigOptionRepository(ref));
