/*
 * Declares the connection options in one table, each with its key, its default and the settings
 * that say how it is stored, checked and named for the core. Settings that several options share
 * are built first, as plain objects or, for the two hops of a chain, as functions of the hop's
 * name. Options whose values depend on each other come ready-made from `lan_sharing.ts` and
 * `local_ports.ts`. The table is then read as a whole: `core_options.ts` watches every entry and
 * merges what each one contributes, so a new entry takes part there without further code.
 */
import { type Region, regions } from "../../../core/localization/region.ts";
import { asText, formOf, oneOf, optional, type StoredForm } from "../../../core/preferences/stored_form.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { dnsHost } from "../../../core/utils/addresses/dns_host.ts";
import { OptionalRange } from "../../../core/utils/optional_range.ts";
import { isIpCidr, isUrl } from "../../../core/utils/text/text_checks.ts";
import { ChainMode } from "../../../singbox/model/chain_mode.ts";
import { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { IPv6Mode } from "../../../singbox/model/ipv6_mode.ts";
import { LogLevel } from "../../../singbox/model/log_level.ts";
import { PsiphonProtocol } from "../../../singbox/model/psiphon_protocol.ts";
import { PsiphonRegion } from "../../../singbox/model/psiphon_region.ts";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import { speedTestDirections } from "../../../singbox/model/speed_test_direction.ts";
import { WarpTunnel } from "../../../singbox/model/warp_tunnel.ts";
import { ConfigOption, type ConfigOptionSettings } from "./config_option.ts";
import { lanSharing, lanSharingPassword, localProxyAuth } from "./lan_sharing.ts";
import { lanSharingPort, mixedPort } from "./local_ports.ts";

/**
 * The word "local" names no server and is accepted as it is; any other text must have a host that
 * dnsHost can find.
 */
const isDnsAddress = (text: string) => text === "local" || dnsHost(text) !== null;
/**
 * Empty is a valid choice here and means that no proxy is used.
 */
const isNothingOrUrl = (text: string) => text === "" || isUrl(text);
const isHttpUrl = (text: string) => isUrl(text) && /^\s*https?:/i.test(text);

const hopNames = oneOf(Object.keys(ChainStatus.names) as ChainStatus[]);
/**
 * Only reading knows both spellings. Writing goes through hopNames, so a stored "extra_security"
 * becomes "extraSecurity" with the next write. On the way to the core, coreNames turns it back
 * into "extra_security", which finishOptions compares with.
 */
const hop: StoredForm<ChainStatus> = {
  // The core's own name is understood, too.
  parse: (stored) => (stored === "extra_security" ? "extraSecurity" : hopNames.parse(stored)),
  format: hopNames.format,
};

/**
 * Both fragment options share this one object as their default, so it must not be changed in
 * place.
 */
const oneToTen: OptionalRange = { min: 1, max: 10 };
const range = { form: asText(OptionalRange.tryParse, OptionalRange.format) };
/**
 * Trims in both directions, so spaces around an address are neither stored nor taken over from
 * storage.
 */
const trimmed = asText(
  (text) => text.trim(),
  (text) => text.trim(),
);
/**
 * One malformed range rejects the whole list. An empty list passes, as every is true for it, and
 * that is the default.
 */
const ranges = { validator: (all: readonly string[]) => all.every(isIpCidr), isPersonal: true };
const dnsServer = { form: trimmed, validator: isDnsAddress, isPersonal: true };
const testUrl = { form: trimmed, validator: isHttpUrl, isPersonal: true };
/**
 * Not sent under a name of its own: nameTunnel in `core_options.ts` puts the tunnel into the hop's
 * mode, and only while that mode is "warp".
 */
const warpTunnel = { form: oneOf(WarpTunnel.names), sentAs: null };
/**
 * Null means that no profile is chosen, which is why the form is optional.
 */
const profileId = { form: optional(formOf("")), sentAs: null, isShared: false };

/**
 * The dot leads into a nested object: "extra-security" gives "extra-security.mode", the field mode
 * within extra-security. finishOptions removes that whole object while its hop is off, so whatever
 * belongs to a hop has to be sent below its name.
 */
const modeOf = (hop: string) => ({
  form: oneOf<ChainMode>(["psiphon", "warp"]),
  coreNames: ChainMode.names,
  sentAs: `${hop}.mode`,
});
/**
 * Stored by the names in values but sent by codes, so the two lists have to cover the same
 * regions.
 */
const regionOf = (hop: string) => ({
  form: oneOf(PsiphonRegion.values),
  coreNames: PsiphonRegion.codes,
  sentAs: `${hop}.psiphon-region`,
});
const protocolOf = (hop: string) => ({ form: oneOf(PsiphonProtocol.values), sentAs: `${hop}.psiphon-protocol` });

/**
 * Infers the type from the default and the settings. Where the default says too little, as the
 * empty list of excludedRanges does, the entry has to name the type itself.
 */
const option = <T>(key: string, defaultValue: T, settings?: ConfigOptionSettings<T>) =>
  new ConfigOption(key, defaultValue, settings);

/**
 * What the user decided about the connection. An option takes one line here, from which its storage, its place in the
 * core's options, export, import and reset follow, and one line on a page in `../overview/`.
 */
export const optionTable = {
  serviceMode: option("service-mode", "tun", { form: oneOf(ServiceMode.names), sentAs: null }),
  strictRoute: option("strict-route", true),
  excludedRanges: option<readonly string[]>("excluded-ranges", [], ranges),
  region: option("region", "other", { form: oneOf(regions) }),
  githubProxy: option("github-proxy", "", { validator: isNothingOrUrl, sentAs: null, isPersonal: true }),
  ipv6Mode: option("ipv6-mode", "ipv4Only", { form: oneOf(IPv6Mode.names) }),
  blockQuic: option("block-quic", true),
  remoteDnsAddress: option("remote-dns-address", "https://1.1.1.1/dns-query", dnsServer),
  directDnsAddress: option("direct-dns-address", "local", { ...dnsServer, defaultValueFunction: directDnsOfRegion }),
  connectionTestUrl: option("connection-test-url", "https://www.gstatic.com/generate_204", testUrl),
  enableFragment: option("enable-fragment", false, { sentAs: "tls-tricks.enable-fragment" }),
  fragmentSize: option("fragment-size", oneToTen, { ...range, sentAs: "tls-tricks.fragment-size" }),
  fragmentSleep: option("fragment-sleep", oneToTen, { ...range, sentAs: "tls-tricks.fragment-sleep" }),
  enableMixedPort: option("enable-mixed-port", true),
  mixedPort,
  localProxyInVpn: option("local-proxy-in-vpn", false),
  localProxyAuth,
  lanSharingPassword,
  allowConnectionFromLan: lanSharing,
  lanSharingPort,
  hideLocalProxyOnPick: option("hide-local-proxy-on-pick", false, { sentAs: null }),
  killSwitch: option("kill-switch", false, { isShared: false }),
  killSwitchAllowLan: option("kill-switch-allow-lan", true, { isShared: false }),
  killSwitchFirewall: option("kill-switch-firewall", true, { isShared: false }),
  killSwitchCustomRouting: option("kill-switch-custom-routing", false, { sentAs: null, isShared: false }),
  killSwitchHold: option("kill-switch-hold", true, { sentAs: null, isShared: false }),
  killSwitchInQuickSettings: option("kill-switch-quick", false, { sentAs: null, isShared: false }),
  chainStatus: option("chain-status", "off", { form: hop, coreNames: ChainStatus.names }),
  extraSecurityMode: option("extra-security-mode", "warp", modeOf("extra-security")),
  unblockerMode: option("unblocker-mode", "psiphon", modeOf("unblocker")),
  extraSecurityWarpTunnel: option("extra-security-warp-tunnel", "auto", warpTunnel),
  unblockerWarpTunnel: option("unblocker-warp-tunnel", "auto", warpTunnel),
  extraSecurityPsiphonRegion: option("extra-security-psiphon-region", "auto", regionOf("extra-security")),
  unblockerPsiphonRegion: option("unblocker-psiphon-region", "auto", regionOf("unblocker")),
  extraSecurityPsiphonProtocol: option("extra-security-psiphon-protocol", "auto", protocolOf("extra-security")),
  unblockerPsiphonProtocol: option("unblocker-psiphon-protocol", "auto", protocolOf("unblocker")),
  extraSecurityProfileId: option("extra-security-profile-id", null, profileId),
  unblockerProfileId: option("unblocker-profile-id", null, profileId),
  defaultProxy: option("default-proxy", "lowest", { form: oneOf(DefaultProxy.names) }),
  findProcess: option("find-process", false),
  logLevel: option("log-level", "warn", { form: oneOf(LogLevel.values) }),
  speedTestDirection: option("speed-test-direction", "upload", { form: oneOf(speedTestDirections), sentAs: null }),
  uploadTestSize: option("upload-test-size", 1, { sentAs: null }),
  uploadTestLimit: option("upload-test-limit", 20, { sentAs: null }),
};

/**
 * Has to be a function declaration, because the table refers to it further up and a const would
 * not be initialized by then. It reads optionTable itself, so it may run only once the table is
 * complete.
 */
function directDnsOfRegion(ref: Ref): string {
  return directDnsOf(ref.watch(optionTable.region));
}

/** The local resolver is not to be trusted everywhere. */
export const directDnsOf = (region: Region) => (region === "cn" ? "udp://223.5.5.5" : "local");
