import type { Observable } from "rxjs";
import { firstSoon } from "../../../core/db/first_soon.ts";
import type { ProfileEntriesCompanion } from "../../../core/db/tables.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import type { ProfilesSort, SortMode } from "../../../core/model/profiles_sort.ts";
import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import { normalizeUrlHost } from "../../../core/utils/addresses/normalize_url_host.ts";
import { parseUrl } from "../../../core/utils/addresses/parse_url.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { exceptionHandler, handleExceptions } from "../../../core/utils/exception_handler.ts";
import { type Result, success, valueOrThrow } from "../../../core/utils/result.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { ResponseCode } from "../../../korvanecore/generated/kcommon/common_pb.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import {
  type ConfigOptionRepository,
  configOptionRepositoryProvider,
} from "../../settings/data/config_option_repository.ts";
import type { Rename } from "../config_editor/config_entries.ts";
import { carryOvpnUserEdits, ovpnType } from "../credentials/ovpn_endpoints.ts";
import type { DuplicateProfileChoice } from "../model/duplicate_profile_choice.ts";
import type { ProfileEntity, ProfileType, RemoteProfileEntity } from "../model/profile_entity.ts";
import {
  asProfileFailure,
  ProfileCancelByUserFailure,
  type ProfileFailure,
  ProfileInvalidConfigFailure,
  ProfileNotFoundFailure,
  ProfileUnexpectedFailure,
} from "../model/profile_failure.ts";
import { UserOverride } from "../model/user_override.ts";
import { type NewTags, readNewTags, tagByNow, withNewTags } from "./new_tags.ts";
import { type ProfileDao, profileDataSourceProvider } from "./profile_dao.ts";
import { decodeUserOverride, readRows, toEntity, toInsertEntry, toUpdateEntry } from "./profile_entry_mapper.ts";
import { profileOverride } from "./profile_override.ts";
import type { ParsedProfile, ProfileParser } from "./profile_parser.ts";
import { type ProfilePathResolver, profilePathResolverProvider } from "./profile_path_resolver.ts";
import { type SelectedServers, selectedServersProvider } from "./selected_servers.ts";
import { isServerless, serverlessTricks, withServerless } from "./serverless.ts";
import { withDetails } from "./subscription_details.ts";
import type { DownloadOptions } from "./subscription_downloader.ts";
import { SubscriptionPreferences } from "./subscription_preferences.ts";

interface UpsertOptions extends DownloadOptions, Pick<ContentEdit, "userOverride"> {
  /** A profile that has the link already becomes the active one, even if the download fails then. */
  readonly activate?: boolean;
  /** A new profile doesn't take the place of the active one. */
  readonly yieldsToActive?: boolean;
  /** With `activate`, this is called for a profile that has the link already. A null answer cancels the add. */
  readonly onDuplicate?: (existing: ProfileEntity) => Promise<DuplicateProfileChoice | null>;
  /** Names the profile to update, whatever its link was. */
  readonly profileId?: string;
  /** The link under which the profile may be stored so far. */
  readonly replaces?: string;
}

interface ContentEdit {
  /** These choices are stored too, but for those that the user makes anew before the update ends. */
  readonly userOverride?: UserOverride | undefined;
  /** The proxies that the user has renamed. */
  readonly renames?: readonly Rename[] | undefined;
}

interface Dependencies {
  readonly files: Files;
  readonly paths: ProfilePathResolver;
  readonly profiles: ProfileDao;
  readonly parser: () => Promise<ProfileParser>;
  readonly options: ConfigOptionRepository;
  readonly core: KorvaneCoreService;
  readonly selectedServers: SelectedServers;
  /** The device's id, for contents that are made for it alone. */
  readonly hwid: () => string;
}

type ProfileResult<T> = Promise<Result<T, ProfileFailure>>;
type Parse<T extends ProfileEntity> = (tempPath: string) => Promise<ParsedProfile<T>>;

const logger = infraLogger("ProfileRepository");

/** The one way to change profiles: a row is written only after the core has accepted its content. */
export class ProfileRepository {
  readonly #deps: Dependencies;
  readonly #queues = new Map<string, TaskQueue>();
  /** How the proxies have been called since the latest updates, by the profiles' ids. */
  readonly #newTags = new Map<string, NewTags>();
  /** The comparisons that outlast their updates. */
  readonly #comparisons = new Map<string, Promise<void>>();
  /** The profiles for which the user has made choices since their updates looked for picked proxies. */
  readonly #chosen = new Set<string>();

  constructor(deps: Dependencies) {
    this.#deps = deps;
  }

  /** Creates the configurations' folder, and removes what killed updates and failed deletions left behind. */
  init(): ProfileResult<void> {
    const { files, paths, profiles } = this.#deps;
    const discard = (names: readonly string[]) =>
      Promise.all(names.map((name) => this.#discard(`${paths.directory}/${name}`)));
    return attempt(async () => {
      await files.makeDirectory(paths.directory);
      const found = (await files.list(paths.directory)).map(({ name }) => name);
      const updated = found.flatMap((name) => paths.idOfFormer(name) ?? []);
      await Promise.all(updated.map((id) => attempt(() => this.#restoreUnfinished(id))));
      const isTemporary = (name: string) => name.includes(".tmp");
      await discard(found.filter((name) => isTemporary(name) && !paths.idOfFormer(name)));
      void attempt(async () => {
        const known = new Set((await profiles.getIds()).map((id) => `${id}.json`));
        await discard(found.filter((name) => !isTemporary(name) && !known.has(name)));
      });
    });
  }

  getById(id: string): ProfileResult<ProfileEntity | null> {
    return attempt(async () => {
      const row = await this.#deps.profiles.getById(id);
      return row ? toEntity(row) : null;
    });
  }

  /** Whether a subscription is stored under this link, whatever user and name either of them has. */
  hasLink(url: string): ProfileResult<boolean> {
    return attempt(async () => {
      const address = addressOf(url);
      const profiles = valueOrThrow(await this.getAll());
      return profiles.some((profile) => profile.type === "remote" && addressOf(profile.url) === address);
    });
  }

  /** A profile that did not change stays the same object from one list to the next. */
  watchAll({
    sort = "lastUpdate",
    sortMode = "ascending",
  }: {
    readonly sort?: ProfilesSort;
    readonly sortMode?: SortMode;
  } = {}): Observable<Result<readonly ProfileEntity[], ProfileFailure>> {
    const profiles = this.#deps.profiles.watchAll(sort, sortMode).pipe(readRows());
    return handleExceptions(profiles, (error) => new ProfileUnexpectedFailure(error));
  }

  /** All profiles as they are stored by now, the active one first. */
  getAll(): ProfileResult<readonly ProfileEntity[]> {
    return attempt(() => firstSoon(this.#deps.profiles.watchAll("lastUpdate", "ascending").pipe(readRows())));
  }

  /** Adds a subscription, or updates the profile that has its link. */
  upsertRemote(url: string, options: UpsertOptions = {}): ProfileResult<void> {
    const link = normalizeUrlHost(url);
    const upsert = async () => {
      const existing = await this.#find(link, options);
      if (!existing) {
        const { userOverride = null } = options;
        const parser = await this.#deps.parser();
        await this.#add((id, temp) => parser.addRemote(link, id, temp, userOverride, options), options);
        return;
      }
      const { id, active } = existing;
      if (options.activate && !active) await this.#deps.profiles.edit(id, { active: true });
      const newLink = isSameLink(existing.url, link) ? undefined : link;
      await this.#enqueue(id, () => this.#updateRemote(existing, newLink, options));
    };
    return attempt(() => (options.profileId === undefined ? this.#enqueue(lowerHost(link), upsert) : upsert()));
  }

  /** Adds a profile from pasted or imported content, and returns its id. */
  addLocal(content: string, userOverride: UserOverride | null = null, cancel?: AbortSignal): ProfileResult<string> {
    return attempt(async () => {
      const parser = await this.#deps.parser();
      return this.#add((id, temp) => parser.addLocal(content, id, temp, userOverride, cancel), { cancel });
    });
  }

  /**
   * Replaces a profile's content without a download. A function receives the configuration that is stored when the
   * update starts.
   */
  offlineUpdate(
    { id, type }: Pick<ProfileEntity, "id" | "type">,
    newContent: string | ((config: string) => string),
    edit: ContentEdit = {},
  ): ProfileResult<void> {
    return attempt(async () => {
      const { userOverride: before } = await this.#read(id, type);
      await this.#enqueue(id, async () => {
        const stored = withChoices(await this.#read(id, type), edit);
        const content = typeof newContent === "string" ? newContent : newContent(await this.#storedConfig(id));
        const parser = await this.#deps.parser();
        const check = () => this.#validate(id, (temp) => parser.offlineUpdate(stored, content, temp));
        await this.#replaceContent(id, before, check, edit);
      });
    });
  }

  /** Returns the configuration as the core stored it. */
  getRawConfig(id: string): ProfileResult<string> {
    return attempt(async () => decodeTextBytes(await this.#deps.files.read(this.#deps.paths.file(id))));
  }

  /** Returns the full configuration that the core would run for the profile. */
  generateConfig(id: string): ProfileResult<string> {
    return attempt(async () => valueOrThrow(await this.#deps.core.generateFullConfigByPath(this.#deps.paths.file(id))));
  }

  /** Removes the protection from a configuration. Returns false when the password is wrong. */
  unlock(id: string, password: string): ProfileResult<boolean> {
    const unlock = async () => {
      const { code, message } = await this.#deps.core.unlockConfigByPath(this.#deps.paths.file(id), password);
      if (code === ResponseCode.OK) return true;
      if (code === ResponseCode.AUTH_NEED) return false;
      throw new ProfileInvalidConfigFailure({ message });
    };
    return attempt(() => this.#enqueue(id, unlock));
  }

  setAsActive(id: string): ProfileResult<void> {
    return this.#edit(id, { active: true });
  }

  /** Puts a profile back in the place of one that can't run, unless the user has turned to a third. Whether it exists. */
  replaceActive(active: string, id: string): ProfileResult<boolean> {
    return attempt(() => this.#deps.profiles.replaceActive(active, id));
  }

  /**
   * A function receives the profile as it is stored by then, and gives the choices that replace those it has. The user may
   * have picked a proxy from a list that an update has outdated; `tagByNow` gives the tag that it has since.
   */
  setUserOverride(
    id: string,
    change: UserOverride | ((stored: ProfileEntity, tagByNow: (tag: string) => string) => UserOverride),
  ): ProfileResult<void> {
    const changed = (stored: ProfileEntity) => {
      const userOverride = typeof change === "function" ? change(stored, (tag) => this.#tagByNow(id, tag)) : change;
      return toUpdateEntry(withDetails({ ...stored, userOverride }));
    };
    return attempt(async () => {
      this.#chosen.add(id);
      const isStored = await this.#deps.profiles.edit(id, (row) => changed(toEntity(row)));
      if (!isStored) throw new ProfileNotFoundFailure();
      await this.#comparisons.get(id); // whoever reads the choices next finds the present tags
    });
  }

  setPinned(id: string, pinned: boolean): ProfileResult<void> {
    return this.#edit(id, { pinned });
  }

  /** Sets the user's own order; profiles that are not listed keep their places. */
  reorder(ids: readonly string[]): ProfileResult<void> {
    return attempt(() => this.#deps.profiles.setSortIndexes(new Map(ids.map((id, index) => [id, index]))));
  }

  deleteById(id: string): ProfileResult<void> {
    return attempt(async () => {
      await this.#deps.profiles.deleteById(id);
      if (this.#deps.selectedServers.of(id)) this.#deps.selectedServers.remember(id, undefined);
      void this.#discard(this.#deps.paths.file(id)); // meanwhile the tunnel would go on to the next profile
    });
  }

  /** A file that can't be removed goes at a later start of the app. */
  async #discard(path: string): Promise<void> {
    await this.#deps.files.remove(path).catch((error) => logger.warning(`could not remove [${path}]`, error));
  }

  #tagByNow(id: string, tag: string): string {
    const newTags = this.#newTags.get(id);
    return !newTags || newTags.all.has(tag) ? tag : (tagByNow(newTags, tag) ?? tag);
  }

  #edit(id: string, columns: ProfileEntriesCompanion): ProfileResult<void> {
    return attempt(async () => void (await this.#deps.profiles.edit(id, columns)));
  }

  /** Finds the profile to update. There is none when the link is new or the user wants a second profile for it. */
  async #find(link: string, options: UpsertOptions): Promise<RemoteProfileEntity | undefined> {
    const { profileId, replaces, activate, onDuplicate } = options;
    if (profileId !== undefined) return this.#read(profileId, "remote");
    const existing =
      (await this.#findByLink(link)) ?? (replaces && (await this.#findByLink(normalizeUrlHost(replaces))));
    if (!existing) return undefined;
    if (!activate || !onDuplicate) return existing;
    const choice = await onDuplicate(existing);
    if (!choice) throw new ProfileCancelByUserFailure();
    return choice === "useExisting" ? existing : undefined;
  }

  async #findByLink(link: string): Promise<RemoteProfileEntity | undefined> {
    const rows = await this.#deps.profiles.getByUrl(link);
    const row = rows.find(({ url }) => isSameLink(url ?? "", link));
    return row && (toEntity(row) as RemoteProfileEntity);
  }

  async #read<T extends ProfileType>(id: string, type: T): Promise<Extract<ProfileEntity, { type: T }>> {
    const row = await this.#deps.profiles.getById(id);
    if (row?.type !== type) throw new ProfileNotFoundFailure();
    return toEntity(row) as Extract<ProfileEntity, { type: T }>;
  }

  async #add<T extends ProfileEntity>(
    parse: (id: string, tempPath: string) => Promise<ParsedProfile<T>>,
    { cancel, yieldsToActive }: UpsertOptions,
  ): Promise<string> {
    const id = crypto.randomUUID();
    try {
      const profile = await this.#validate(id, (temp) => parse(id, temp), cancel);
      if (cancel?.aborted) throw new ProfileCancelByUserFailure();
      await this.#deps.profiles.insert(toInsertEntry(profile), { yieldsToActive });
      return id;
    } catch (error) {
      await this.#discard(this.#deps.paths.file(id));
      throw error;
    }
  }

  /** Downloads from `newLink`, or else from the link that is stored when the update starts. */
  async #updateRemote(
    { id, userOverride: before }: RemoteProfileEntity,
    newLink: string | undefined,
    { userOverride, ...download }: UpsertOptions,
  ): Promise<void> {
    const parser = await this.#deps.parser();
    const stored = withChoices(await this.#read(id, "remote"), { userOverride });
    const profile = { ...stored, url: newLink ?? stored.url };
    const check = async () => {
      const parse = (temp: string) => parser.updateRemote(profile, temp, download);
      const checked = await this.#validate(id, parse, download.cancel);
      await this.#keepOvpnUserEdits(id);
      return checked;
    };
    await this.#replaceContent(id, before, check, { userOverride });
  }

  /**
   * Stores what follows from new content once the core has accepted it. The choices are those that the profile has by
   * then: `before` tells which of them the user has made since the update was asked for.
   */
  async #replaceContent(
    id: string,
    before: UserOverride | null,
    check: () => Promise<ProfileEntity>,
    { userOverride: changes, renames }: ContentEdit,
  ): Promise<void> {
    const { files, paths, profiles, selectedServers } = this.#deps;
    const [file, former] = [paths.file(id), paths.formerFile(id)];
    await this.#comparisons.get(id);
    await this.#restoreUnfinished(id);
    if (await files.info(file)) await files.copy(file, former);
    try {
      const profile = await check();
      this.#chosen.delete(id);
      const row = await profiles.getById(id);
      const { keepTags, keepTopPinned } = { ...decodeUserOverride(row?.userOverride ?? null), ...changes };
      const hasPicked = keepTags?.length || keepTopPinned?.length || selectedServers.of(id);
      // Comparing thousands of proxies takes long. An update's row doesn't wait for that as long as nothing is picked.
      const comparesLater = row?.active && !hasPicked && !renames;
      const comparesNow = hasPicked || (row?.active && renames);
      const newTags = comparesNow ? await this.#findNewTags(id, renames) : null;
      const isStored = await profiles.edit(id, (row) => {
        const now = decodeUserOverride(row.userOverride);
        const choices = changes ? UserOverride.merge(now, changes, before) : now;
        const userOverride = choices && newTags ? withNewTags(choices, newTags) : choices;
        return toUpdateEntry(withDetails({ ...profile, userOverride }));
      });
      if (!isStored) throw new ProfileNotFoundFailure();
      if (comparesLater) this.#comparisons.set(id, this.#followLater(id));
      else await this.#follow(id, newTags);
    } catch (error) {
      if (error instanceof ProfileNotFoundFailure) await Promise.all([this.#discard(file), this.#discard(former)]);
      else await this.#restoreFormer(id);
      throw error;
    }
  }

  /** What the user picks until the comparison ends comes from the former list, too. */
  async #followLater(id: string): Promise<void> {
    const newTags = await this.#findNewTags(id, undefined);
    if (newTags && this.#chosen.has(id)) {
      const edit = this.#deps.profiles.edit(id, ({ userOverride }) => {
        const choices = decodeUserOverride(userOverride);
        return { userOverride: choices && UserOverride.toStr(withNewTags(choices, newTags)) };
      });
      await edit.catch((error) => logger.warning(`could not store the new tags of profile [${id}]`, error));
    }
    await this.#follow(id, newTags);
  }

  async #follow(id: string, newTags: NewTags | null): Promise<void> {
    const { paths, selectedServers } = this.#deps;
    this.#newTags.delete(id);
    if (newTags) {
      this.#newTags.set(id, newTags);
      selectedServers.follow(id, newTags);
    }
    await this.#discard(paths.formerFile(id));
  }

  /** The former file outlasts an update that was cut off, and one that could not be undone. */
  async #restoreUnfinished(id: string): Promise<void> {
    const { files, paths, profiles } = this.#deps;
    const former = await files.info(paths.formerFile(id));
    if (!former) return;
    const row = await profiles.getById(id);
    if (row && row.lastUpdate.getTime() < former.modified) await this.#restoreFormer(id);
    else await this.#discard(paths.formerFile(id));
  }

  /** The core may have written the file of an update that didn't end, while the row still names the proxies of before. */
  async #restoreFormer(id: string): Promise<void> {
    const { files, paths } = this.#deps;
    const [file, former] = [paths.file(id), paths.formerFile(id)];
    const restored = await attempt(async () => {
      const [now, before] = await Promise.all([files.info(file), files.info(former)]);
      if (now && before && now.modified > before.modified) await files.copy(former, file);
    });
    if (restored.ok) await this.#discard(former);
    else logger.warning(`could not restore the content of profile [${id}]`, restored.failure);
  }

  async #findNewTags(id: string, renames: readonly Rename[] | undefined): Promise<NewTags | null> {
    const { files, paths } = this.#deps;
    const read = (path: string) => files.read(path).catch(() => new Uint8Array());
    const change = { before: await read(paths.formerFile(id)), after: await read(paths.file(id)), renames };
    return readNewTags(change).catch((error) => {
      logger.warning(`the picked proxies of profile [${id}] can not follow its update`, error);
      return null;
    });
  }

  async #keepOvpnUserEdits(id: string): Promise<void> {
    const { files, paths } = this.#deps;
    const before = await this.#configIfContains(paths.formerFile(id), [ovpnType]);
    const after = before && (await this.#configIfContains(paths.file(id), [ovpnType]));
    const edited = carryOvpnUserEdits(before, after);
    if (edited !== after) await files.write(paths.file(id), new TextEncoder().encode(edited));
  }

  /** The core validates new content with the options that the profile will run with, and then writes its file. */
  #validate<T extends ProfileEntity>(id: string, parse: Parse<T>, cancel?: AbortSignal): Promise<T> {
    return this.#deps.core.keepFrontOpen(() => this.#parseAndCheck(id, parse), cancel);
  }

  async #parseAndCheck<T extends ProfileEntity>(id: string, parse: Parse<T>): Promise<T> {
    const { core, hwid, options, paths } = this.#deps;
    const temp = paths.tempFile(id);
    try {
      const { profile, ...blamed } = await parse(temp);
      const built = await options.fullOptionsOverrided(profileOverride(profile));
      if (!built.ok) throw new ProfileInvalidConfigFailure({ configOptionFailure: built.failure });
      const checked = await core.validateConfigByPath(paths.file(id), temp, hwid(), { options: built.value });
      if (!checked.ok) {
        const { message, isContentBad } = checked.failure;
        throw new ProfileInvalidConfigFailure({ message, ...(isContentBad && blamed) });
      }
      const config = await (isServerless(profile)
        ? this.#storedConfig(id)
        : this.#configIfContains(paths.file(id), serverlessTricks));
      return withServerless(profile, config);
    } finally {
      await this.#discard(temp);
    }
  }

  /** Returns an empty text when the configuration can't be read. */
  async #storedConfig(id: string): Promise<string> {
    const config = await this.getRawConfig(id);
    return config.ok ? config.value : "";
  }

  /** Reads a configuration only if it contains one of the texts, because thousands of proxies take long to read. */
  async #configIfContains(path: string, texts: readonly string[]): Promise<string> {
    const { files } = this.#deps;
    return (await files.contains(path, texts)) ? decodeTextBytes(await files.read(path)) : "";
  }

  /** Updates of one profile are queued because they share its temporary file. Adds of one link are queued too. */
  #enqueue<T>(idOrLink: string, work: () => Promise<T>): Promise<T> {
    const queue = this.#queues.get(idOrLink) ?? new TaskQueue();
    this.#queues.set(idOrLink, queue);
    return queue.run(work);
  }
}

/** Start-up waits for this provider, so its value can be read synchronously afterwards. */
export const profileRepositoryProvider = asyncProvider(async (ref) => {
  const repository = new ProfileRepository({
    files: ref.watch(platformProvider).files,
    paths: ref.watch(profilePathResolverProvider),
    profiles: ref.watch(profileDataSourceProvider),
    // The parser is loaded on demand, since the first screen doesn't need it.
    parser: async () => ref.read((await import("./profile_parser.ts")).profileParserProvider),
    options: ref.watch(configOptionRepositoryProvider),
    core: ref.watch(korvaneCoreServiceProvider),
    selectedServers: ref.watch(selectedServersProvider),
    hwid: () => ref.read(SubscriptionPreferences.hwid),
  });
  valueOrThrow(await repository.init());
  return repository;
});

const attempt = <T>(work: () => Promise<T>): ProfileResult<T> =>
  exceptionHandler(async () => success(await work()), asProfileFailure);

/** Letter case makes no difference in a link's scheme and host; in all the rest, such as a token, it does. */
const lowerHost = (link: string) =>
  link.replace(/^([^:/?#]+:\/\/)([^/?#]*@)?([^/?#]*)/, (_, scheme: string, user = "", host: string) =>
    [scheme.toLowerCase(), user, host.toLowerCase()].join(""),
  );

function addressOf(link: string): string {
  const url = parseUrl(link);
  return url ? Object.assign(url, { username: "", password: "", hash: "" }).href : link;
}

const withChoices = <T extends ProfileEntity>(profile: T, { userOverride: changes }: ContentEdit): T =>
  changes ? { ...profile, userOverride: UserOverride.merge(profile.userOverride, changes) } : profile;

const isSameLink = (a: string, b: string) => lowerHost(a) === lowerHost(b);
