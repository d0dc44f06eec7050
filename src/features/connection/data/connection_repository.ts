import { map, type Observable } from "rxjs";
import { infraLogger } from "../../../core/logger/logger.ts";
import { type DialogNotifier, dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { failure, type Result, success } from "../../../core/utils/result.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import type { CoreStatus } from "../../../singbox/model/core_status.ts";
import type { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { profileOverride } from "../../profile/data/profile_override.ts";
import { type ProfilePathResolver, profilePathResolverProvider } from "../../profile/data/profile_path_resolver.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import {
  type ConfigOptionRepository,
  configOptionRepositoryProvider,
} from "../../settings/data/config_option_repository.ts";
import {
  type ConnectionFailure,
  InvalidConfigOption,
  MissingPsiphonLicense,
  MissingWarpLicense,
  UnexpectedConnectionFailure,
} from "../model/connection_failure.ts";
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

const logger = infraLogger("ConnectionRepository");

interface Collaborators {
  readonly core: KorvaneCoreService;
  readonly options: ConfigOptionRepository;
  readonly paths: ProfilePathResolver;
  readonly dialogs: DialogNotifier;
}

type Answer = Promise<Result<void, ConnectionFailure>>;

/** Moves the tunnel of a profile. When to do what is the connection notifier's business. */
export class ConnectionRepository {
  readonly #its: Collaborators;
  /** What the core was told last, whether or not it agreed. */
  lastOptions: SingboxConfigOption | undefined;

  constructor(collaborators: Collaborators) {
    this.#its = collaborators;
  }

  /** Ends when the tunnel is up or has failed, or when it is no longer wanted. */
  connect(profile: ProfileEntity, disableMemoryLimit: boolean, isWanted: () => boolean): Answer {
    return attempt(async () => {
      logger.debug("setting up singbox");
      const { core } = this.#its;
      const prepared = asFailure(await core.setup());
      const applied = prepared.ok ? await this.#applyConfigOption(profile, isWanted) : prepared;
      if (!applied.ok || !isWanted()) return applied;
      return core.start(this.#its.paths.file(profile.id), profile.name, disableMemoryLimit);
    });
  }

  /** Has the running tunnel take over the profile as it is now, and the options. */
  reconnect(profile: ProfileEntity, disableMemoryLimit: boolean, isWanted: () => boolean): Answer {
    return attempt(async () => {
      const applied = await this.#applyConfigOption(profile, isWanted);
      if (!applied.ok || !isWanted()) return applied;
      const { core, paths } = this.#its;
      return asFailure(await core.reload(paths.file(profile.id), profile.name, disableMemoryLimit));
    });
  }

  disconnect(): Answer {
    return attempt(async () => asFailure(await this.#its.core.stop()));
  }

  /** The latest status, if there is one, and every later one. */
  watchConnectionStatus(): Observable<ConnectionStatus> {
    return this.#its.core.watchStatus().pipe(map(statusOf));
  }

  async #applyConfigOption(profile: ProfileEntity, isWanted: () => boolean): Answer {
    const { core, options, dialogs } = this.#its;
    const built = await options.fullOptionsOverrided(profileOverride(profile));
    if (!built.ok) return failure(new InvalidConfigOption(built.failure));
    const engine = built.value.chainModeInUse;
    if (engine && !(await dialogs.askChainConsent(engine))) {
      return failure(engine === "warp" ? new MissingWarpLicense() : new MissingPsiphonLicense());
    }
    if (!isWanted()) return success();
    this.lastOptions = built.value;
    return asFailure(await core.changeOptions(built.value));
  }
}

export const connectionRepositoryProvider = provider(
  (ref) =>
    new ConnectionRepository({
      core: ref.watch(korvaneCoreServiceProvider),
      options: ref.watch(configOptionRepositoryProvider),
      paths: ref.watch(profilePathResolverProvider),
      dialogs: ref.watch(dialogNotifierProvider),
    }),
);

const attempt = (work: () => Answer): Answer =>
  exceptionHandler(work, (error) => new UnexpectedConnectionFailure(error));

/** The core link tells what went wrong as a text. */
const asFailure = (result: Result<void, string>): Result<void, ConnectionFailure> =>
  result.ok ? result : failure(new UnexpectedConnectionFailure(result.failure));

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
