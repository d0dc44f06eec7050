/*
 * Holds one profile while the user edits it, and stores the edits on request. `build` reads the
 * profile and returns without the configuration, which `#loadConfig` fills in afterwards. The
 * setters change only the state and remember what was edited: the choices, the renames and, in
 * `#shown`, the text that the edits started from. `save` goes through `#store`, which hands the
 * repository changes to apply rather than the page's copy of the profile, so that updates made
 * meanwhile aren't undone.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, family } from "../../../core/state/provider.ts";
import { runInWorker } from "../../../core/utils/async/worker_task.ts";
import { type Result, valueOrThrow } from "../../../core/utils/result.ts";
import type { Rename } from "../config_editor/config_entries.ts";
import { type ProfileRepository, profileRepositoryProvider } from "../data/profile_repository.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { type ProfileFailure, ProfileNotFoundFailure } from "../model/profile_failure.ts";
import { protectionOfContent } from "../model/profile_lock.ts";
import { UserOverride } from "../model/user_override.ts";
import { type EditableConfig, editableConfig } from "./editable_config.ts";
import { withEdits } from "./with_edits.ts";

export interface ProfileDetailsState {
  /** Loading while the profile is saved. */
  readonly loadingState: AsyncValue<void>;
  /** As it was stored when the page was opened, with the user's new choices. */
  readonly profile: ProfileEntity;
  readonly config: AsyncValue<EditableConfig>;
  readonly isDetailsChanged: boolean;
}

const logger = appLogger("ProfileDetailsNotifier");

/** One profile while the user edits it; nothing is stored before `save`. */
export class ProfileDetailsNotifier extends AsyncNotifier<ProfileDetailsState> {
  readonly #id: string;
  /**
   * Only what was chosen here and isn't stored yet. Replaced rather than mutated, since `#store`
   * tells by identity whether more choices came in while it wrote.
   */
  #choices: UserOverride = {};
  /** The configuration before the edits that aren't stored yet. */
  #shown: EditableConfig | undefined;
  /**
   * Kept in the order they were made, because a later rename may start from the name that an
   * earlier one gave.
   */
  #renames: readonly Rename[] = [];

  constructor(id: string) {
    super();
    this.#id = id;
  }

  async build(): Promise<ProfileDetailsState> {
    const profiles = await this.#profiles;
    const profile = valueOrThrow(await profiles.getById(this.#id));
    if (!profile) {
      logger.warning(`profile with id: [${this.#id}] does not exist`);
      throw new ProfileNotFoundFailure();
    }
    // Not awaited, so the page can show the profile while a long configuration is still being
    // read. A failure ends up in `config` and leaves the rest of the state usable.
    void this.#loadConfig(profiles);
    return { loadingState: asyncData(undefined), profile, config: asyncLoading, isDetailsChanged: false };
  }

  setContent(text: string, rename?: Rename): void {
    if (rename) this.#renames = [...this.#renames, rename];
    // Tells how the configuration was loaded, not whether the typed text parses; it decides in
    // `#store` between merging and replacing.
    const isJson = this.state.value?.config.value?.isJson ?? false;
    this.#change({ config: asyncData({ isJson, text }), isDetailsChanged: true });
  }

  /** Lays new choices over those that the profile has. */
  setUserOverride(choices: UserOverride): void {
    const { profile } = this.state.value ?? {};
    if (!profile) return;
    this.#choices = { ...this.#choices, ...choices };
    const userOverride = UserOverride.merge(profile.userOverride, choices);
    this.#change({ profile: { ...profile, userOverride }, isDetailsChanged: true });
  }

  /** Whether the profile was stored; if not, the user is told why. */
  async save(): Promise<boolean> {
    const { value } = this.state;
    if (!value || value.loadingState.kind === "loading") return false;
    this.#change({ loadingState: asyncLoading });
    const outcome = await this.#store(value);
    this.#change({ loadingState: asyncData(undefined) });
    if (outcome.ok) return true;
    const t = readTranslations(this.ref);
    const title = t.pages.profiles.msg.update.failureNamed({ name: value.profile.name });
    await this.ref
      .read(dialogNotifierProvider)
      .showCustomAlertFromErr(ErrorPresenter.presentError(t, outcome.failure, title));
    return false;
  }

  get #profiles(): Promise<ProfileRepository> {
    return this.ref.read(profileRepositoryProvider.future);
  }

  #change(changes: Partial<ProfileDetailsState>) {
    const { value } = this.state;
    // Starts from the current state, not from one that a caller read before an `await`, so choices
    // made during a save stay. Before `build` has given a value there is nothing to change.
    if (value) this.state = asyncData({ ...value, ...changes });
  }

  async #loadConfig(profiles: ProfileRepository) {
    try {
      this.#shown = await readConfig(profiles, this.#id);
      this.#change({ config: asyncData(this.#shown) });
    } catch (error) {
      this.#change({ config: asyncError(error) });
    }
  }

  /** Other pages and updates may have changed the profile since it was read: only what was edited here is written. */
  async #store({ profile, config }: ProfileDetailsState): Promise<Result<void, ProfileFailure>> {
    const profiles = await this.#profiles;
    const before = this.#shown?.text ?? "";
    const { text: after, isJson } = config.value ?? { text: before, isJson: false };
    // Without a loaded configuration both texts are the same, so nothing counts as edited and only
    // the choices are stored.
    const isEdited = after !== before;
    const [choices, renames] = [this.#choices, this.#renames];
    // Works on the text it is called with. JSON gets the difference between `before` and `after`;
    // anything else is replaced whole by what was typed.
    const edit = (text: string) => (isJson ? withEdits(text, before, after, renames) : after);
    const outcome = isEdited
      ? await profiles.offlineUpdate(profile, edit, { userOverride: choices, renames })
      : await profiles.setUserOverride(this.#id, ({ userOverride }) => UserOverride.merge(userOverride, choices));
    // Choices made during the write are in a new object, which then stays and is laid over the
    // stored ones by the next save.
    if (outcome.ok && this.#choices === choices) this.#choices = {};
    if (!outcome.ok || !isEdited) return outcome;
    // The saved text is the base for the next edits, and its renames are used up; applied again,
    // they could move tags a second time.
    this.#shown = config.value;
    this.#renames = [];
    return outcome;
  }
}

/** By the profile's id. */
export const profileDetailsNotifierProvider = family((id: string) =>
  asyncNotifierProvider(() => new ProfileDetailsNotifier(id), { disposeDelay: 0 }),
);

async function readConfig(profiles: ProfileRepository, id: string): Promise<EditableConfig> {
  const stored = await profiles.getRawConfig(id);
  const text = stored.ok ? stored.value : "";
  const config = await reduce(text);
  // The engine's configuration is in the clear even where the profile is not.
  if (config.isJson || protectionOfContent(text) !== "none") return config;
  // Reached for unprotected text that isn't JSON: the generated configuration is shown in its
  // place. If generating fails, that is logged and the first result is shown as it is.
  const generated = await profiles.generateConfig(id);
  if (generated.ok) return reduce(generated.value);
  logger.error(`Error generating config for profile ${id}`, generated.failure);
  return config;
}

/** Thousands of proxies take a while. Outside of a page there are no workers. */
const reduce = async (text: string): Promise<EditableConfig> =>
  typeof Worker === "undefined"
    ? editableConfig(text)
    : runInWorker(new Worker(new URL("./editable_config_worker.ts", import.meta.url), { type: "module" }), text);
