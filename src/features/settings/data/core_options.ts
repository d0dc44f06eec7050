import { type JsonObject, toJson } from "@bufbuild/protobuf";
import { asyncProvider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { dnsHost } from "../../../core/utils/addresses/dns_host.ts";
import { mergePlainJson } from "../../../core/utils/plain_json.ts";
import { RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { WarpTunnel } from "../../../singbox/model/warp_tunnel.ts";
import { lastingLogLevelProvider, traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { rulesNotifierProvider } from "../../route_rules/data/rules_notifier.ts";
import { appProxyProvider } from "./app_proxy.ts";
import type { AnyConfigOption } from "./config_option.ts";
import { optionTable } from "./option_table.ts";

/** Everything that the user decided, by the core's names. */
export const userOptionsProvider = asyncProvider(
  async (ref): Promise<JsonObject> => {
    const options: readonly AnyConfigOption[] = Object.values(optionTable);
    const serviceMode = ref.watch(optionTable.serviceMode);
    const appProxy = ref.watch(appProxyProvider);
    const parts: JsonObject[] = [
      {
        "enable-tun": serviceMode === "tun" || serviceMode === "router",
        "set-system-proxy": serviceMode === "systemProxy",
        "router-mode": serviceMode === "router",
      },
      ...options.map((option) => option.toCoreOptions(ref.watch(option))),
      nameTunnel(
        "extra-security",
        ref.watch(optionTable.extraSecurityMode),
        ref.watch(optionTable.extraSecurityWarpTunnel),
      ),
      nameTunnel("unblocker", ref.watch(optionTable.unblockerMode), ref.watch(optionTable.unblockerWarpTunnel)),
      traceSession(ref),
      appProxy ? { "app-proxy-port": appProxy.port, "app-proxy-secret": appProxy.secret } : {},
    ];
    const rules = await ref.watch(rulesNotifierProvider.future);
    return {
      ...parts.reduce(mergePlainJson),
      "route-rule": { rules: rules.map((rule) => toJson(RuleSchema, rule)) },
    };
  },
  { disposeDelay: 0 },
);

/** The user's options as the core receives them with a profile that asks for nothing. */
export const singboxConfigOptionsProvider = asyncProvider(
  async (ref) =>
    finishOptions(await ref.watch(userOptionsProvider.future), ref.watch(optionTable.killSwitchCustomRouting)),
  { disposeDelay: 0 },
);

/** The core ends detailed logging by itself, even if the app is closed by then. */
function traceSession(ref: Ref): JsonObject {
  const until = ref.watch(traceSessionProvider);
  const levelAfter = ref.watch(lastingLogLevelProvider);
  if (!until || levelAfter === ref.watch(optionTable.logLevel)) return { "log-level-until": "", "log-level-after": "" };
  return { "log-level-until": until.toISOString(), "log-level-after": levelAfter };
}

/** For WARP the core wants the tunnel's name, not the engine's. */
const nameTunnel = (hop: string, mode: ChainMode, tunnel: WarpTunnel): JsonObject =>
  mode === "warp" ? { [hop]: { mode: WarpTunnel.names[tunnel] } } : {};

/** Applies what one decision means for the others. */
export function finishOptions(options: JsonObject, hasCustomRouting: boolean): SingboxConfigOption {
  const finished = options["kill-switch"] === true ? withKillSwitch(options, hasCustomRouting) : { ...options };
  // Without the hops that are off, editing them changes nothing that runs.
  if (finished["chain-status"] !== "extra_security") delete finished["extra-security"];
  if (finished["chain-status"] !== "unblocker") delete finished.unblocker;
  return new SingboxConfigOption(finished);
}

/** Nothing may get out around the VPN: no ranges, modes and rules that would let it. */
function withKillSwitch(options: JsonObject, hasCustomRouting: boolean): JsonObject {
  const closed = { "enable-tun": true, "set-system-proxy": false, "strict-route": true, "excluded-ranges": [] };
  if (hasCustomRouting) return { ...options, ...closed };
  const { rules } = options["route-rule"] as { rules: JsonObject[] };
  const remoteDns = options["remote-dns-address"] as string;
  return {
    ...options,
    ...closed,
    region: "other",
    // Without a server of its own, names are looked up in the local network.
    "remote-dns-address": dnsHost(remoteDns) ? remoteDns : optionTable.remoteDnsAddress.entry.defaultValue,
    "route-rule": { rules: rules.filter(isAllowedByKillSwitch) },
  };
}

const isAllowedByKillSwitch = ({ name, outbound }: JsonObject) =>
  name === "builtin:bypassLan" ||
  (name !== "builtin:bypassRegion" && outbound !== "direct" && outbound !== "direct_with_fragment");
