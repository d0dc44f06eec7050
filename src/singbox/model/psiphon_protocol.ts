import type { Translations } from "../../core/localization/translations.ts";

export const psiphonProtocols = ["auto", "direct", "cdn", "inproxy"] as const;

export type PsiphonProtocol = (typeof psiphonProtocols)[number];

export const presentPsiphonProtocol = (protocol: PsiphonProtocol, t: Translations): string =>
  t.pages.settings.chain.psiphon.protocolModes[protocol];
