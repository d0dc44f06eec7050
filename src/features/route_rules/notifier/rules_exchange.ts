/*
 * Moves the rule list out of the app and into it as JSON text. Both ways out write the current
 * list, one to a file and one as a link on the clipboard. The ways in differ in how they get the
 * text, and then share one step that replaces the whole list. The text is read completely before
 * that, so one that can't be read leaves the present rules as they are.
 */
import { base64Encode } from "@bufbuild/protobuf/wire";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { jsonImporterProvider } from "../../../core/notification/json_importer.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { decodeBase64 } from "../../../core/utils/text/decode_text.ts";
import type { Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { readRules, writeRules } from "../model/rules_text.ts";

/** Takes the rules out and in, as a file or as a link that opens the app. Answers whether that was done. */
export class RulesExchange {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  saveRulesAsJsonFile(): Promise<boolean> {
    return this.#ref.read(jsonExporterProvider).save("route rules", "route_rules.json", this.#text);
  }

  exportJsonToClipboard(): Promise<boolean> {
    return this.#ref.read(jsonExporterProvider).copy("route rules", writeRulesLink(this.#text));
  }

  importRulesFromJsonFile(): Promise<boolean> {
    return this.#import("json file", async () => {
      const text = await this.#ref.read(jsonImporterProvider).pickFile();
      return text === null ? null : readRules(text);
    });
  }

  importRulesFromClipboard(): Promise<boolean> {
    return this.#import("clipboard", async () => {
      const text = await this.#ref.read(platformProvider).device.readClipboard();
      // A text that is no address makes `new URL` throw, and the import fails. An empty clipboard
      // or an address without `routeRule` gives null instead, which counts as nothing to import.
      const value = text && new URL(text).searchParams.get("routeRule");
      return value ? readLinkValue(value) : null;
    });
  }

  /** Asks first: a link comes from anywhere. */
  importRulesFromDeepLink(value: string): Promise<boolean> {
    return this.#import("deep link", async () => {
      const question = readTranslations(this.#ref).dialogs.confirmation.importRouteRuleByDeepLinkWarning;
      const isWanted = await this.#ref.read(dialogNotifierProvider).showConfirmation(question);
      // The value is decoded only after the user has agreed; a refusal ends like a cancelled file
      // choice.
      return isWanted ? readLinkValue(value) : null;
    });
  }

  /** Without rules the user has changed their mind. */
  #import(source: string, read: () => Promise<readonly Rule[] | null>): Promise<boolean> {
    return this.#ref.read(jsonImporterProvider).run(`route rules from ${source}`, async () => {
      const rules = await read();
      // Awaited because `replaceRules` fails when the list can't be stored; true is answered only
      // once it is.
      if (rules) await this.#ref.read(rulesNotifierProvider.notifier).replaceRules(rules);
      return rules !== null;
    });
  }

  get #text() {
    // Read without waiting, so the rules must have been loaded before an export.
    return writeRules(requireValue(this.#ref.read(rulesNotifierProvider)));
  }
}

export const rulesExchangeProvider = provider((ref) => new RulesExchange(ref));

/** The text is a JSON string once more, as it has always been in these links. */
function writeRulesLink(text: string): string {
  // `btoa`-like encoders work on bytes, so the text becomes UTF-8 first. Base64 may hold `+`,
  // which a query would give back as a space, hence the percent-encoding below.
  const value = base64Encode(new TextEncoder().encode(JSON.stringify(text)));
  return `korvane:///settings/routing-options?routeRule=${encodeURIComponent(value)}`;
}

function readLinkValue(value: string): readonly Rule[] {
  // This undoes the outer string only; `readRules` parses the JSON inside it. Rules put into the
  // link as a bare object fail at the type check.
  const text: unknown = JSON.parse(decodeBase64(value) ?? "");
  if (typeof text !== "string") throw new Error("the link holds no text");
  return readRules(text);
}
