import { map, type Observable } from "rxjs";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { type Result, success, valueOrThrow } from "../../../core/utils/result.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import {
  asConnectionFailure,
  type ConnectionFailure,
  InvalidConfigOption,
  MissingPsiphonLicense,
  MissingWarpLicense,
  missingConfig,
} from "../../../singbox/model/connection_failure.ts";
import type { CoreStatus } from "../../../singbox/model/core_status.ts";
import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { profileOverride } from "../../profile/data/profile_override.ts";
import { profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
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
import { runningOptionsProvider } from "./running_options.ts";

const logger = infraLogger("ConnectionRepository");

export type ConnectionResult = Promise<Result<void, ConnectionFailure>>;

/** Starts, reloads and stops the tunnel. The connection notifier decides when. */
export class ConnectionRepository {
  readonly #ref: Ref;
  readonly #core: KorvaneCoreService;

  constructor(ref: Ref) {
    this.#ref = ref;
    this.#core = ref.watch(korvaneCoreServiceProvider);
  }

  /** Resolves when the tunnel is up or has failed. `cancel` ends it early, but doesn't stop a started tunnel. */
  connect(profile: ProfileEntity, cancel: AbortSignal): ConnectionResult {
    return attempt(async () => {
      valueOrThrow(await this.#core.setup());
      const options = await this.#prepare(profile, cancel);
      if (!options) return;
      this.#record(options); // the tunnel reports that it runs before the start has ended
      valueOrThrow(await this.#core.start(...this.#runArguments(profile), { options }));
    });
  }

  /** Reloads the running tunnel with the profile and the current options. */
  reconnect(profile: ProfileEntity, cancel: AbortSignal): ConnectionResult {
    return attempt(async () => {
      const options = await this.#prepare(profile, cancel);
      if (!options) return;
      valueOrThrow(await this.#core.reload(...this.#runArguments(profile)));
      if (!cancel.aborted) this.#record(options);
    });
  }

  disconnect(): ConnectionResult {
    return attempt(async () => valueOrThrow(await this.#core.stop()));
  }

  /** Emits the latest status, if there is one, and every later one. */
  watchConnectionStatus(): Observable<ConnectionStatus> {
    return this.#core.watchStatus().pipe(map(statusOf));
  }

  /** Returns the profile's options once the cores have accepted them, or null when cancelled. */
  async #prepare(profile: ProfileEntity, cancel: AbortSignal) {
    await this.#ensureConfig(profile, cancel);
    const repository = this.#ref.read(configOptionRepositoryProvider);
    const options = await repository.fullOptionsOverrided(profileOverride(profile));
    if (!options.ok) throw new InvalidConfigOption(options.failure);
    if (!cancel.aborted) await this.#askConsent(options.value.chainModeInUse);
    if (cancel.aborted) return null;
    valueOrThrow(await this.#core.changeOptions(options.value));
    return cancel.aborted ? null : options.value;
  }

  /** The arguments with which the core starts or reloads the profile. */
  #runArguments(profile: ProfileEntity) {
    return [this.#pathOf(profile), profile.name, this.#ref.read(Preferences.disableMemoryLimit)] as const;
  }

  #pathOf({ id }: ProfileEntity) {
    return this.#ref.read(profilePathResolverProvider).file(id);
  }

  #record(options: SingboxConfigOption) {
    this.#ref.read(runningOptionsProvider.notifier).record(options);
  }

  /** A subscription whose configuration got lost is downloaded again. */
  async #ensureConfig(profile: ProfileEntity, cancel: AbortSignal) {
    if (await this.#ref.read(platformProvider).files.info(this.#pathOf(profile))) return;
    logger.warning(`the config of profile [${profile.id}] is missing`);
    const t = readTranslations(this.#ref);
    if (profile.type === "local") throw missingConfig(t);
    const profiles = await this.#ref.read(profileRepositoryProvider.future);
    const result = await profiles.upsertRemote(profile.url, { profileId: profile.id, cancel });
    if (result.ok || cancel.aborted) return;
    logger.warning("could not download the missing config again", result.failure);
    throw missingConfig(t, { error: result.failure });
  }

  async #askConsent(engine: ChainMode | null) {
    if (!engine || (await this.#ref.read(dialogNotifierProvider).askChainConsent(engine))) return;
    throw engine === "warp" ? new MissingWarpLicense() : new MissingPsiphonLicense();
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
