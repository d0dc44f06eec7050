import { failure, type Result, success } from "../core/utils/result.ts";
import type { SingboxConfigOption } from "../singbox/model/singbox_config_option.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { refusalOf } from "./core_report.ts";

/** Sends the options that one core uses from now on. A refusal is returned as a failure; an RPC error is thrown. */
export async function changeSettings(core: CoreClient, options: SingboxConfigOption): Promise<Result<void, string>> {
  const settingsJson = JSON.stringify(options.toJson());
  const refusal = refusalOf(await core.changeKorvaneSettings({ settingsJson }, { timeoutMs: 30_000 }));
  return refusal === undefined ? success() : failure(refusal);
}
