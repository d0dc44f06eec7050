import { map, type Observable } from "rxjs";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { type Result, success, valueOrThrow } from "../../../core/utils/result.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import {
  asConnectionFailure,
  type ConnectionFailure,
  InvalidConfigOption,
  missingConfig,
} from "../../../singbox/model/connection_failure.ts";
import type { CoreStatus } from "../../../singbox/model/core_status.ts";
import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { readActiveProfile } from "../../profile/data/active_profile.ts";
import { profileOverride } from "../../profile/data/profile_override.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { appProxyProvider } from "../../settings/data/app_proxy.ts";
import { configOptionRepositoryProvider } from "../../settings/data/config_option_repository.ts";
import {
  Connected,
  Connecting,
  type ConnectionStatus,
  Disconnected,
  Disconnecting,
  HotReloading,
  NoAvailableProxies,
  Waiting,
} from "../model/connection_status.ts";
import type { Run } from "../model/run.ts";
import { momentaryChoicesProvider } from "./momentary_choices.ts";
import { runNotesProvider } from "./run_notes.ts";

const logger = infraLogger("ConnectionRepository");

export type ConnectionResult = Promise<Result<void, ConnectionFailure>>;

/** What the user wants to run. */
export interface Wish {
  readonly profile: ProfileEntity;
  /** None where they can't be built; `problem` says why. */
  readonly options?: SingboxConfigOption;
  readonly problem?: ConnectionFailure;
  /** Tells one content of the profile's file from the next; none while there is no file. */
  readonly content: string | null;
}

/** Starts, reloads and stops the tunnel, and notes what it runs. The connection notifier decides when. */
export class ConnectionRepository {
  readonly #ref: Ref;
  readonly #core: KorvaneCoreService;

  constructor(ref: Ref) {
    this.#ref = ref;
    this.#core = ref.watch(korvaneCoreServiceProvider);
  }

  /** What the user wants by now; none without an active profile. */
  async readWish(): Promise<Wish | null> {
    const profile = await readActiveProfile(this.#ref);
    if (!profile) return null;
    const momentary = this.#ref.read(momentaryChoicesProvider);
    const choices = momentary?.profileId === profile.id ? momentary.choices : {};
    const override = profileOverride({ ...profile, userOverride: { ...profile.userOverride, ...choices } });
    const [options, content] = await Promise.all([
      this.#ref.read(configOptionRepositoryProvider).fullOptionsOverrided(override),
      this.#contentOf(profile),
    ]);
    return options.ok
      ? { profile, content, options: options.value }
      : { profile, content, problem: new InvalidConfigOption(options.failure) };
  }

  /** Downloads a subscription again whose configuration got lost, and gives the wish's new content. */
  async restoreContent(profile: ProfileEntity, cancel: AbortSignal): Promise<string> {
    logger.warning(`the config of profile [${profile.id}] is missing`);
    const t = readTranslations(this.#ref);
    if (profile.type === "local") throw missingConfig(t);
    const profiles = await this.#ref.read(profileRepositoryProvider.future);
    const result = await profiles.upsertRemote(profile.url, { profileId: profile.id, cancel });
    const content = result.ok && (await this.#contentOf(profile));
    if (content) return content;
    const error = result.ok ? undefined : result.failure;
    logger.warning("could not download the missing config again", error);
    throw missingConfig(t, { error });
  }

  /** Resolves when the tunnel is up or has failed. `cancel` says that a stop or another start has taken over. */
  async connect(run: Run, cancel: AbortSignal): ConnectionResult {
    const { run: before } = this.#ref.read(runNotesProvider);
    this.#notes.record(run, { isStarting: true }); // the tunnel reports that it runs before the start has ended
    const result = await attempt(async () => {
      valueOrThrow(await this.#core.ensureSetUp());
      valueOrThrow(await this.#core.changeOptions(run.options));
      if (!cancel.aborted) valueOrThrow(await this.#core.start(...this.#argumentsOf(run), { options: run.options }));
    });
    if (!result.ok) this.#ref.read(appProxyProvider.notifier).reportFailedStart(String(result.failure));
    // Another run may have reached the tunnel before the start has ended.
    const isLatest = sameValue(this.#ref.read(runNotesProvider).run, run);
    if (!cancel.aborted && isLatest) this.#notes.record(result.ok ? run : before);
    return result;
  }

  /** Has the running tunnel take over another run. After a refusal it goes on as it was. */
  async reconnect(run: Run, cancel: AbortSignal): ConnectionResult {
    const offered = await this.offerOptions(run.options);
    if (!offered.ok || cancel.aborted) return offered;
    const { run: before } = this.#ref.read(runNotesProvider);
    this.#notes.expectChange();
    const result = await attempt(async () => valueOrThrow(await this.#core.reload(...this.#argumentsOf(run))));
    if (cancel.aborted) return result;
    this.#notes.record(result.ok ? run : before);
    if (!result.ok && before) await this.#core.changeOptions(before.options);
    return result;
  }

  /** Gives the cores other options; a running tunnel uses them from its next reload on. After a refusal they keep theirs. */
  async offerOptions(options: SingboxConfigOption): ConnectionResult {
    const { run } = this.#ref.read(runNotesProvider);
    const result = await attempt(async () => valueOrThrow(await this.#core.changeOptions(options)));
    if (!result.ok && run) await this.#core.changeOptions(run.options);
    return result;
  }

  /** Whether there is a background core that can be told what to run. */
  get isServiceStarted(): boolean {
    return this.#core.isServiceStarted;
  }

  disconnect(): ConnectionResult {
    return attempt(async () => valueOrThrow(await this.#core.stop()));
  }

  /** Emits the latest status, if there is one, and every later one. */
  watchConnectionStatus(): Observable<ConnectionStatus> {
    return this.#core.watchStatus().pipe(map(statusOf));
  }

  async #contentOf({ id }: ProfileEntity): Promise<string | null> {
    const file = await this.#ref.read(platformProvider).files.info(this.#pathOf(id));
    return file && `${file.modified}-${file.size}`;
  }

  /** The arguments with which the core starts or reloads a profile. */
  #argumentsOf({ profileId, name }: Run) {
    return [this.#pathOf(profileId), name, this.#ref.read(Preferences.disableMemoryLimit)] as const;
  }

  #pathOf(profileId: string) {
    return this.#ref.read(profilePathResolverProvider).file(profileId);
  }

  get #notes() {
    return this.#ref.read(runNotesProvider.notifier);
  }
}

export const connectionRepositoryProvider = provider((ref) => new ConnectionRepository(ref));

const attempt = (work: () => Promise<void>): ConnectionResult =>
  exceptionHandler(async () => success(await work()), asConnectionFailure);

function statusOf(status: CoreStatus): ConnectionStatus {
  switch (status.name) {
    case "CoreStopped":
      return new Disconnected(status.getCoreAlert());
    case "CoreStarting":
      return new Connecting();
    case "CoreWaiting":
      return new Waiting();
    case "CoreNoAvailableProxies":
      return new NoAvailableProxies();
    case "CoreStarted":
      return new Connected();
    case "CoreStopping":
      return new Disconnecting();
    case "CoreHotReloading":
      return new HotReloading();
  }
}
