/*
 * Turns the shared options into JSON text and back. Both directions go through the same filtered
 * list, so an option that is not shared is neither written nor read. Reading only returns pairs of
 * option and value; storing them is left to the caller.
 */
import { infraLogger } from "../../../core/logger/logger.ts";
import type { PreferenceValue } from "../../../core/platform/preference_store.ts";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import { lastingLogLevelProvider } from "../../log/data/trace_session_notifier.ts";
import type { AnyConfigOption } from "./config_option.ts";
import { optionTable } from "./option_table.ts";

const logger = infraLogger("OptionsFile");

export const sharedOptions = Object.values<AnyConfigOption>(optionTable).filter(({ isShared }) => isShared);

/** One JSON object, by the stored keys, with null for a default; anonymous without the user's own texts. */
export function writeOptions(ref: Ref, anonymous: boolean): string {
  const preferences = requireValue(ref.read(sharedPreferencesProvider));
  const options = sharedOptions.filter(({ isPersonal }) => !(anonymous && isPersonal));
  const entries = options.map((option) => {
    // What counts is whether something is stored, not the value: a choice that equals the default
    // is still written out, while an untouched option becomes null.
    const isChosen = option.entry.readStored(preferences) !== null;
    const value = ref.read(option === optionTable.logLevel ? lastingLogLevelProvider : option);
    return [option.entry.key, isChosen ? option.toJson(value) : null];
  });
  return JSON.stringify(Object.fromEntries(entries), null, 2);
}

/** The options of such a text with their values, as far as they can be used; null stands for the default. */
export function readOptions(text: string): [option: AnyConfigOption, value: unknown][] {
  const json = tryParsePlainJson(text);
  if (!isPlainObject(json)) return [];
  return sharedOptions
    .filter(({ entry }) => Object.hasOwn(json, entry.key))
    .flatMap((option) => {
      const { key, form, isValid } = option.entry;
      // Null has to be caught before the parsing, as it is no value of the option's own type.
      if (json[key] === null) return [[option, null]];
      try {
        const value: unknown = form.parse(json[key] as PreferenceValue);
        // A service mode may parse well and still not be among the choices, so it needs this
        // second check. Whatever fails here or throws drops only its own option.
        const isOffered = option !== optionTable.serviceMode || ServiceMode.choices.some((mode) => mode === value);
        if (isOffered && isValid(value)) return [[option, value]];
      } catch {} // of another type
      logger.warning(`left out the imported option [${key}]`);
      return [];
    });
}
