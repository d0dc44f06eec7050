import type { JsonObject } from "@bufbuild/protobuf";
import type { Region } from "../../core/localization/region.ts";
import { sameValue } from "../../core/utils/same_value.ts";
import { ChainMode } from "./chain_mode.ts";
import { ChainStatus } from "./chain_status.ts";

/** The options that the core receives, as one JSON object. Two with the same content are equal. */
export class SingboxConfigOption {
  readonly #json: JsonObject;

  constructor(json: JsonObject) {
    this.#json = json;
  }

  get enableTun(): boolean {
    return this.#json["enable-tun"] === true;
  }

  get routerMode(): boolean {
    return this.#json["router-mode"] === true;
  }

  get killSwitch(): boolean {
    return this.#json["kill-switch"] === true;
  }

  get region(): Region {
    return this.#json.region as Region;
  }

  get remoteDnsAddress(): string {
    return String(this.#json["remote-dns-address"]);
  }

  get routeRule(): JsonObject {
    return this.#json["route-rule"] as JsonObject;
  }

  get chainStatus(): ChainStatus {
    const hops = ["extraSecurity", "unblocker"] as const;
    return hops.find((hop) => ChainStatus.names[hop] === this.#json["chain-status"]) ?? "off";
  }

  /** The engine of the chain hop that is on; none without one. */
  get chainModeInUse(): ChainMode | null {
    const hop = this.#json[String(this.#json["chain-status"]).replace("_", "-")] as JsonObject | undefined;
    return typeof hop?.mode === "string" ? ChainMode.fromKey(hop.mode) : null;
  }

  /** These options, but with the hop of others. */
  withHopOf(others: SingboxConfigOption): SingboxConfigOption {
    return this.#keeping(["chain-status", "extra-security", "unblocker"], others);
  }

  /** Whether a tunnel that runs with the others can take these over; another mode needs a new tunnel. */
  hasModeOf(others: SingboxConfigOption): boolean {
    return this.enableTun === others.enableTun && this.routerMode === others.routerMode;
  }

  withModeOf(others: SingboxConfigOption): SingboxConfigOption {
    return this.#keeping(["enable-tun", "router-mode"], others);
  }

  toJson(): JsonObject {
    return this.#json;
  }

  equals(other: unknown): boolean {
    return other instanceof SingboxConfigOption && sameValue(this.#json, other.#json);
  }

  #keeping(keys: readonly string[], others: SingboxConfigOption) {
    const isKept = ([key]: [string, unknown]) => keys.includes(key);
    const own = Object.entries(this.#json).filter((entry) => !isKept(entry));
    return new SingboxConfigOption(Object.fromEntries([...own, ...Object.entries(others.#json).filter(isKept)]));
  }
}
