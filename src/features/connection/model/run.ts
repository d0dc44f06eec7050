import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";

/** What a tunnel runs: the content of a profile, with options. Two with the same parts are equal. */
export interface Run {
  readonly profileId: string;
  /** The profile's, which the system shows beside the tunnel. */
  readonly name: string;
  /** Is another one whenever the profile's file has been written; empty when nobody knows which content runs. */
  readonly content: string;
  readonly options: SingboxConfigOption;
}
