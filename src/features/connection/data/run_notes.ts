import type { JsonObject } from "@bufbuild/protobuf";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import { sharedPreferencesProvider } from "../../../core/preferences/shared_preferences.ts";
import { asText, optional } from "../../../core/preferences/stored_form.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import type { Run } from "../model/run.ts";

/** Protected, because options hold passwords, and a profile's name may be the secret end of its link. */
const protectedJson = (key: string) =>
  new PreferencesEntry<JsonObject | null>(key, null, {
    form: optional(
      asText((text) => {
        const json = tryParsePlainJson(text);
        return isPlainObject(json) ? json : null;
      }, JSON.stringify),
    ),
    area: "protected",
    isQuiet: true,
  });

const storedOptions = protectedJson("running_options");
const storedProfile = protectedJson("running_profile");

const retryDelay = 5000;

export interface RunNote {
  /** What the tunnel runs, or ran last; none before its first start. */
  readonly run: Run | null;
  /** A start is under way. Whoever finds the tunnel off then has to finish it. */
  readonly isStarting: boolean;
}

/**
 * What is known of the tunnel, for the next page and for the device, which may start the tunnel without a page. Only the
 * owner of the tunnel writes here.
 */
class RunNotes extends Notifier<RunNote> {
  /** The latest write of each key. */
  readonly #writes = new Map<string, () => Promise<boolean>>();
  #isWanted = false;

  build(): RunNote {
    this.#isWanted = this.ref.read(Preferences.startedByUser);
    const preferences = this.ref.watch(sharedPreferencesProvider, requireValue);
    const options = storedOptions.read(preferences);
    const { id = "", name = "", content = "", isStarting } = storedProfile.read(preferences) ?? {};
    const profile = { profileId: String(id), name: String(name), content: String(content) };
    return {
      run: options && { ...profile, options: new SingboxConfigOption(options) },
      isStarting: isStarting === true,
    };
  }

  record(run: Run | null, { isStarting = false } = {}): void {
    this.state = { run, isStarting };
    this.#write(storedOptions, run?.options.toJson() ?? null);
    this.#writeProfile(this.state);
  }

  /** Whether a start is under way, or a stop that is to end in one. */
  expectStart(isStarting: boolean): void {
    this.state = { ...this.state, isStarting };
    this.#writeProfile(this.state);
  }

  /** The core is about to take over another run. Until the outcome is known, nobody can tell which of them it has. */
  expectChange(): void {
    const { run, isStarting } = this.state;
    this.state = { run: run && { ...run, content: "" }, isStarting };
    this.#writeProfile(this.state);
  }

  /** Whether the device has to bring the tunnel back, as after a restart of the phone. */
  setWanted(isWanted: boolean): void {
    this.#isWanted = isWanted;
    this.#insist("wanted", () => this.ref.read(Preferences.startedByUser.notifier).update(isWanted));
  }

  /** A stop from outside of the app, as by the notification, is noted by the device alone. */
  async isWanted(): Promise<boolean> {
    const noted = this.ref.read(Preferences.startedByUser);
    const { started_by_user: isStillNoted } = await this.ref.read(platformProvider).preferences.load("plain");
    return this.#isWanted && (!noted || isStillNoted === true);
  }

  #writeProfile({ run, isStarting }: RunNote) {
    this.#write(storedProfile, run && { id: run.profileId, name: run.name, content: run.content, isStarting });
  }

  #write(entry: PreferencesEntry<JsonObject | null>, value: JsonObject | null) {
    const preferences = requireValue(this.ref.read(sharedPreferencesProvider));
    this.#insist(entry.key, () => entry.write(preferences, value));
  }

  /** A note that the device refuses is written again, until there is a newer one. */
  async #insist(key: string, write: () => Promise<boolean>) {
    this.#writes.set(key, write);
    while (this.#writes.get(key) === write && !(await write())) {
      await new Promise((resolve) => setTimeout(resolve, retryDelay));
    }
  }
}

export const runNotesProvider = notifierProvider(() => new RunNotes());
