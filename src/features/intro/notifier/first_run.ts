import { analyticsControllerProvider } from "../../../core/crash/analytics_controller.ts";
import type { AppLocale } from "../../../core/localization/app_locale.ts";
import { deviceLocalesProvider, localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import type { Region } from "../../../core/localization/region.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { FetchUrlError } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { offsetOf, RegionDetector } from "../data/region_detector.ts";

const logger = appLogger("FirstRun");

/** A desktop browser's: the address service is not to know who asks. */
const browser = "Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:123.0) Gecko/20100101 Firefox/123.0";

/** Where a language is mostly spoken; English, for one, says nothing. */
const regionsOfLanguages: Partial<Record<AppLocale, Region>> = {
  fa: "ir",
  id: "id",
  ps: "af",
  ru: "ru",
  tr: "tr",
  ptBr: "br",
  zhCn: "cn",
};

/** What a new user decides before anything else. Until they do, the device is asked. */
export class FirstRun {
  /** Settled once the first page can speak the user's language. */
  readonly guessed: Promise<void>;
  readonly #ref: Ref;
  #isRegionChosen = false;

  constructor(ref: Ref) {
    this.#ref = ref;
    this.guessed = this.#guess();
  }

  /** The user's own choice, which no guess changes any more. */
  async chooseRegion(region: Region): Promise<void> {
    this.#isRegionChosen = true;
    await this.#setRegion(region);
  }

  /** Another language may tell another region. */
  async followLanguage(locale: AppLocale): Promise<void> {
    const region = regionsOfLanguages[locale];
    const isSpokenHere = locale === "fa" && this.#ref.read(ConfigOptions.region) === "af";
    if (region && !isSpokenHere && !this.#isRegionChosen) await this.#setRegion(region);
  }

  /** Lets the user into the app. */
  async finish(): Promise<void> {
    try {
      const analytics = this.#ref.read(analyticsControllerProvider.notifier);
      if (!(await analytics.future)) await analytics.disableAnalytics(); // the answer outlasts a change of the default
    } catch (error) {
      logger.error("could not disable analytics", error);
    }
    await this.#ref.read(Preferences.introCompleted.notifier).update(true);
  }

  async #guess() {
    try {
      const { device } = this.#ref.read(platformProvider);
      const timeZone = await device.timeZone();
      const [locale = "en"] = await this.#ref.read(deviceLocalesProvider.future);
      const country = RegionDetector.detect({ timeZone, offset: offsetOf(timeZone), locale });
      await this.#settleIn(country, "Timezone Region");
      await this.#ref.read(translationsProvider.future);
    } catch (error) {
      logger.warning("Could not get the local country code based on timezone", error);
      void this.#guessByAddress();
    }
  }

  async #guessByAddress() {
    try {
      const core = this.#ref.read(korvaneCoreServiceProvider);
      const { error, statusCode, body } = await core.fetchUrl(webAddresses.addressInfo, 4000, browser);
      if (error !== FetchUrlError.NONE || statusCode !== 200) {
        logger.warning(`Request failed with status: ${statusCode}`);
        return;
      }
      await this.#settleIn(String(JSON.parse(decodeTextBytes(body)).country_code ?? ""), "Region");
    } catch (error) {
      logger.warning("Could not get the local country code from ip", error);
    }
  }

  /** What the user has chosen stays, also since an earlier start. */
  async #settleIn(country: string, source: string) {
    const { region, locale } = RegionDetector.regionLocaleOf(country) ?? { region: "other" };
    logger.debug(`${source}: ${region} Locale: ${locale ?? "the device's"}`);
    const stored = requireValue(this.#ref.read(sharedPreferencesProvider));
    if (stored.get("region") !== null) return;
    await this.#setRegion(region);
    if (locale && stored.get("locale") === null) {
      await this.#ref.read(localePreferencesProvider.notifier).changeLocale(locale);
    }
  }

  async #setRegion(region: Region) {
    if (!(await this.#ref.read(ConfigOptions.region.notifier).update(region))) return;
    await this.#ref.read(ConfigOptions.directDnsAddress.notifier).reset(); // its default depends on the region
  }
}

export const firstRunProvider = provider((ref) => new FirstRun(ref));
