/*
 * Lists the protocol choices in a fixed order and finds their texts by using the value itself as
 * the translation key.
 */
import type { Translations } from "../../core/localization/translations.ts";

export type PsiphonProtocol = "auto" | "direct" | "cdn" | "inproxy";

/** How a Psiphon hop reaches its servers. */
export const PsiphonProtocol = {
  values: ["auto", "direct", "cdn", "inproxy"] as readonly PsiphonProtocol[],

  present: (protocol: PsiphonProtocol, t: Translations): string =>
    t.pages.settings.chain.psiphon.protocolModes[protocol],
};
