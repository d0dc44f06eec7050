import type { JsonObject } from "@bufbuild/protobuf";
import { english, type Translations } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { jsonImporterProvider } from "../../../core/notification/json_importer.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { sharedPreferencesProvider, type WriteOptions } from "../../../core/preferences/shared_preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { type Result, success } from "../../../core/utils/result.ts";
import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { type ConfigOptionFailure, ConfigOptionUnexpectedFailure } from "../model/config_option_failure.ts";
import { applyProfileOverride } from "./apply_profile_override.ts";
import type { AnyConfigOption, ConfigOption } from "./config_option.ts";
import { finishOptions, userOptionsProvider } from "./core_options.ts";
import { optionTable } from "./option_table.ts";
import { readOptions, sharedOptions, writeOptions } from "./options_file.ts";

const logger = infraLogger("ConfigOptionRepository");

export class ConfigOptionRepository {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** The options that the core receives for a profile with this override. */
  fullOptionsOverrided(override: string | null): Promise<Result<SingboxConfigOption, ConfigOptionFailure>> {
    return exceptionHandler(
      async () => {
        const own = await this.#ref.read(userOptionsProvider.future);
        const options = { ...applyProfileOverride(own, override), ...this.#kept(own) };
        return success(finishOptions(options, this.#ref.read(optionTable.killSwitchCustomRouting)));
      },
      (error) => new ConfigOptionUnexpectedFailure(error),
    );
  }

  /** Whether the options were copied. */
  exportToClipboard(anonymous: boolean): Promise<boolean> {
    return this.#ref.read(jsonExporterProvider).copy("options", writeOptions(this.#ref, anonymous));
  }

  /** Whether a file with the options was saved. */
  exportToFile(anonymous: boolean): Promise<boolean> {
    return this.#ref.read(jsonExporterProvider).save("options", "options.json", writeOptions(this.#ref, anonymous));
  }

  importFromClipboard(): Promise<boolean> {
    return this.#import(async () => (await this.#ref.read(platformProvider).device.readClipboard()) ?? "");
  }

  importFromFile(): Promise<boolean> {
    return this.#import(() => this.#ref.read(jsonImporterProvider).pickFile());
  }

  /** Whether the user wanted the defaults back, and has them. */
  async resetOptions(): Promise<boolean> {
    const { common, pages } = this.#t;
    const { title, options } = pages.settings;
    const question = { title, message: options.reset, positiveBtnTxt: common.reset };
    if (!(await this.#ref.read(dialogNotifierProvider).showConfirmation(question))) return false;
    return this.#storeAll(new Map(sharedOptions.map((option) => [option, null])));
  }

  /** Stores every option of the text that can be used. Without a text the user has changed their mind. */
  #import(readText: () => Promise<string | null>): Promise<boolean> {
    return this.#ref.read(jsonImporterProvider).run("options", async () => {
      const text = await readText();
      if (text === null) return false;
      const options = readOptions(text);
      if (options.length === 0) throw new Error("the text holds no options");
      const { common, dialogs } = this.#t;
      const question = { title: common.msg.import.confirm, message: dialogs.confirmation.settings.import.msg };
      if (!(await this.#ref.read(dialogNotifierProvider).showConfirmation(question))) return false;
      const values = new Map(options);
      if (!(await this.#acceptsHop(values))) {
        logger.warning("left out the imported hop, whose terms were declined");
        for (const option of values.keys()) if (isAboutHop(option)) values.delete(option);
        if (values.size === 0) return false;
      }
      const isStored = await this.#storeAll(values, { isQuiet: true });
      if (!isStored) throw new Error("not all options could be stored");
      return true;
    });
  }

  /** Whether the user accepts the terms of the hop that is on with these values, if one is. */
  async #acceptsHop(values: ReadonlyMap<AnyConfigOption, unknown>): Promise<boolean> {
    const next = <T>(option: ConfigOption<T>) =>
      (values.has(option) ? (values.get(option) ?? option.entry.defaultValue) : this.#ref.read(option)) as T;
    const hop = next(optionTable.chainStatus);
    if (hop === "off") return true;
    return this.#ref.read(dialogNotifierProvider).askChainConsent(next(optionTable[`${hop}Mode`]));
  }

  /**
   * Null brings the default back. What needs a password goes on after it was stored. Sharing goes on without one only if
   * the import says so: an anonymous export doesn't tell.
   */
  async #storeAll(values: ReadonlyMap<AnyConfigOption, unknown>, options?: WriteOptions): Promise<boolean> {
    const { allowConnectionFromLan: sharing, lanSharingPassword: password, localProxyAuth } = optionTable;
    const store = (option: AnyConfigOption) => {
      const notifier = this.#ref.read(option.notifier);
      const value = values.get(option);
      return value === null ? notifier.reset(options) : notifier.update(value, options);
    };
    const last = [password, ...[localProxyAuth, sharing].filter((option) => values.get(option) === true)];
    const first = [...values.keys()].filter((option) => !last.includes(option));
    if ((await Promise.all(first.map(store))).includes(false)) return false;
    for (const option of last.filter((option) => values.has(option))) {
      if (option === sharing && !values.has(password) && this.#ref.read(password) === "") {
        logger.warning(`left out the imported option [${sharing.entry.key}], which came without its password`);
      } else if (!(await store(option))) return false;
    }
    return true;
  }

  get #t(): Translations {
    return this.#ref.read(translationsProvider).value ?? english;
  }

  /** What no profile can overrule: what the screens show of kill switch and hop, and a test address of the user's own. */
  #kept(own: JsonObject): JsonObject {
    const preferences = requireValue(this.#ref.read(sharedPreferencesProvider));
    const hasOwnTestUrl = optionTable.connectionTestUrl.entry.readStored(preferences) !== null;
    const { "chain-status": status, "extra-security": extraSecurity, "connection-test-url": testUrl } = own;
    return {
      ...Object.fromEntries(Object.entries(own).filter(([key]) => key.startsWith("kill-switch"))),
      ...(status !== "off" && { "chain-status": status, "extra-security": extraSecurity }),
      ...(hasOwnTestUrl && { "connection-test-url": testUrl }),
    } as JsonObject;
  }
}

const isAboutHop = ({ entry }: AnyConfigOption) => /^(?:chain|extra-security|unblocker)-/.test(entry.key);

export const configOptionRepositoryProvider = provider((ref) => new ConfigOptionRepository(ref));
