import { fromBinary } from "@bufbuild/protobuf";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { RouteRuleSchema, type Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";

/** The user's routing rules in their order. */
export class RulesNotifier extends AsyncNotifier<readonly Rule[]> {
  async build() {
    const { files } = this.ref.watch(platformProvider);
    const path = `${this.ref.watch(appDirectoriesProvider, requireValue).baseDir}/route_rule.proto`;
    if (!(await files.info(path))) return [];
    return fromBinary(RouteRuleSchema, await files.read(path)).rules;
  }
}

export const rulesNotifierProvider = asyncNotifierProvider(() => new RulesNotifier(), { disposeDelay: 0 });
