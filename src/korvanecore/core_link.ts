import { Code, ConnectError } from "@connectrpc/connect";
import { filter, firstValueFrom, type Observable, Subscription } from "rxjs";
import { infraLogger } from "../core/logger/logger.ts";
import type { Platform } from "../core/platform/platform.ts";
import { failure, type Result, success } from "../core/utils/result.ts";
import { type ConnectionFailure, UnexpectedConnectionFailure } from "../singbox/model/connection_failure.ts";
import {
  CoreNoAvailableProxies,
  CoreStarted,
  CoreStarting,
  type CoreStatus,
  CoreStopped,
  CoreWaiting,
} from "../singbox/model/core_status.ts";
import type { SingboxConfigOption } from "../singbox/model/singbox_config_option.ts";
import { changeSettings } from "./change_settings.ts";
import { CoreInterfaceMobile } from "./core_interface/core_interface_mobile.ts";
import { refusalOf, statusOf, stopOf } from "./core_report.ts";
import { CoreStatuses } from "./core_statuses.ts";
import { followCoreLogs } from "./follow_core_logs.ts";
import { FrontCore } from "./front_core.ts";
import { MessageType } from "./generated/kcore/lifecycle_pb.ts";
import type { OutboundGroupList } from "./generated/kcore/outbounds_pb.ts";
import { errorText } from "./rpc_texts.ts";
import { startFailure } from "./start_failure.ts";

interface CoreLinkOptions {
  readonly platform: Platform;
  /** Tells all subscribers of the core's streams to subscribe again. */
  readonly raiseRestartSignal: () => void;
  readonly showErrorToast: (text: string) => void;
  /** Returns the prefix for downloads from the code host, which may be empty. */
  readonly githubProxy: () => string;
}

/** Sets the cores up, starts and stops the tunnel, and tracks its status. */
export class CoreLink {
  readonly coreInterface: CoreInterfaceMobile;
  protected readonly logger = infraLogger("KorvaneCoreService");
  protected readonly front: FrontCore;
  /** The latest list of active groups in the current run. */
  protected activeGroups: OutboundGroupList | undefined;
  protected readonly options: CoreLinkOptions;
  readonly #statuses: CoreStatuses;
  readonly #subscriptions = new Subscription();
  #stopCalls = 0;

  constructor(options: CoreLinkOptions) {
    const { platform } = options;
    this.options = options;
    this.coreInterface = new CoreInterfaceMobile(platform);
    this.front = new FrontCore(this.coreInterface);
    this.#statuses = new CoreStatuses(platform.channels, this.coreInterface.bgClients);
    this.#subscriptions.add(followCoreLogs(this.front.isOpen, () => this.coreInterface.fgClient));
    this.#subscriptions.add(
      this.#statuses.all.pipe(filter((status) => status instanceof CoreStopped)).subscribe(() => {
        this.activeGroups = undefined;
      }),
    );
  }

  dispose(): void {
    this.#subscriptions.unsubscribe();
    this.#statuses.dispose();
    this.coreInterface.dispose();
  }

  /** Sets the front core up and shows a toast if that fails. It runs at start-up and whenever the app is resumed. */
  async init(): Promise<void> {
    const { stops } = this.#statuses;
    const result = await this.setup();
    if (result.ok) return this.logger.info("Korvane-core setup done");
    this.logger.error(`korvane-core setup failed: ${result.failure}`);
    if (!this.#statuses.isServiceStarted) this.#statuses.publishStop(stops);
    this.options.showErrorToast(result.failure);
  }

  async setup(): Promise<Result<void, string>> {
    const result = await this.front.setup();
    if (result.ok) this.options.raiseRestartSignal();
    return result;
  }

  get isServiceStarted(): boolean {
    return this.#statuses.isServiceStarted;
  }

  /** Closes the front core while the app is in the background. */
  closeFront(): Promise<void> {
    return this.front.close();
  }

  /** Emits whether the front core is open. While it is closed, calls to it wait. */
  watchFrontOpen(): Observable<boolean> {
    return this.front.isOpen;
  }

  /** Emits the latest status, if there is one, and every later one. */
  watchStatus(): Observable<CoreStatus> {
    return this.#statuses.all;
  }

  /** Starts the tunnel. It resolves when the tunnel is up or has failed; a start that `stop` cancels is no failure. */
  async start(
    path: string,
    name: string,
    disableMemoryLimit: boolean,
    { options }: { readonly options?: SingboxConfigOption } = {},
  ): Promise<Result<void, ConnectionFailure>> {
    const { askedStops } = this.#statuses;
    const isStopCalled = this.#watchForStop();
    const isCancelled = () => isStopCalled() || this.#statuses.askedStops !== askedStops;
    const problem = await this.#start({ path, name, disableMemoryLimit }, options, isCancelled).catch(
      (error) => new UnexpectedConnectionFailure(error),
    );
    return problem && !isStopCalled() ? failure(problem) : success();
  }

  /**
   * Applies a new configuration and new options by a hot reload, or by a restart if that fails. A configuration that
   * the core can't read would only end the tunnel with a restart.
   */
  async reload(
    path: string,
    name: string,
    disableMemoryLimit: boolean,
  ): Promise<Result<void, ConnectionFailure | string>> {
    const { askedStops, isServiceStarted } = this.#statuses;
    if (!isServiceStarted) return success(); // it was stopped while the reload was being prepared
    const isStopCalled = this.#watchForStop();
    const isCancelled = () => isStopCalled() || this.#statuses.askedStops !== askedStops;
    const request = { path, name, disableMemoryLimit };
    this.logger.debug("hot reloading");
    try {
      const report = await this.coreInterface.bgClient.hotReload(request);
      const refusal = refusalOf(report);
      if (!refusal) return success();
      if (report.messageType === MessageType.EMPTY_CONFIGURATION) return failure(startFailure(stopOf(report)));
      this.logger.warning(`hot reload not applied, restarting: ${refusal}`);
    } catch (error) {
      this.logger.warning(`hot reload failed, restarting: ${errorText(error)}`);
    }
    if (isCancelled()) return success(); // a restart would bring the tunnel back up
    const problem = await this.#restart(request, isCancelled).catch(errorText);
    return problem && !isCancelled() ? failure(problem) : success();
  }

  async stop(): Promise<Result<void, string>> {
    this.#stopCalls++;
    const { stops } = this.#statuses;
    this.logger.debug("stopping");
    try {
      await this.coreInterface.stopService();
    } catch (error) {
      return failure(errorText(error));
    }
    this.#statuses.publishStop(stops);
    return success();
  }

  /** Returns a function that tells whether `stop` has been called since this call. */
  #watchForStop() {
    const before = this.#stopCalls;
    return () => this.#stopCalls !== before;
  }

  /** Returns the failure, or undefined if the start succeeded or was cancelled. */
  async #start(
    request: RunRequest,
    options: SingboxConfigOption | undefined,
    isCancelled: () => boolean,
  ): Promise<ConnectionFailure | undefined> {
    if (!this.coreInterface.isSetUp) return new UnexpectedConnectionFailure("the core is not set up yet");
    const { stops } = this.#statuses;
    this.#statuses.report(new CoreStarting());
    this.logger.debug("starting");
    const { path, name } = request;
    const isRunning = await this.coreInterface.startService(path, name, isCancelled).catch((error) => {
      this.logger.warning(`the host could not start the core: ${errorText(error)}`);
      return false;
    });
    if (isCancelled()) return undefined;
    if (!isRunning) {
      this.#statuses.publishStop(stops);
      return this.#statuses.latest?.getCoreAlert() ?? new UnexpectedConnectionFailure("failed to start core");
    }
    // The host has copied the front core's options, which may be those of a profile that was validated meanwhile.
    const refusal = options && (await this.#sendOptions(options));
    if (isCancelled()) return undefined;
    if (refusal) {
      await this.coreInterface.stopService();
      return new UnexpectedConnectionFailure(refusal);
    }

    const outcome = firstValueFrom(this.#statuses.changes.pipe(filter(isOutcome)));
    const report = await this.coreInterface.bgClient.start(request).catch((error: ConnectError) => error);
    if (isCancelled()) return undefined;
    if (report instanceof ConnectError) return new UnexpectedConnectionFailure(startErrorText(report));
    this.coreInterface.runStarted();
    this.#beginRun();
    if (report.messageType !== MessageType.EMPTY) {
      if (report.messageType === MessageType.ALREADY_STARTED) this.#statuses.report(statusOf(report));
      return startFailure(stopOf(report));
    }
    const status = await outcome;
    return status instanceof CoreStopped && !status.isOrdinary ? startFailure(status) : undefined;
  }

  /** Sends the options to the background core, and returns the error text if it did not accept them. */
  #sendOptions(options: SingboxConfigOption): Promise<string | undefined> {
    return changeSettings(this.coreInterface.bgClient, options).then(
      (result) => (result.ok ? undefined : result.failure),
      startErrorText,
    );
  }

  /** Restarts the background core's run, and returns the error text if the core refuses. */
  async #restart(request: RunRequest, isCancelled: () => boolean): Promise<string | undefined> {
    const report = await this.coreInterface.bgClient.restart(request);
    if (isCancelled()) return undefined;
    this.coreInterface.runStarted();
    const refusal = refusalOf(report);
    if (!refusal) this.#beginRun();
    return refusal;
  }

  #beginRun() {
    this.activeGroups = undefined;
    this.options.raiseRestartSignal();
  }
}

interface RunRequest {
  readonly path: string;
  readonly name: string;
  readonly disableMemoryLimit: boolean;
}

const isOutcome = (status: CoreStatus) =>
  status instanceof CoreStarted ||
  status instanceof CoreWaiting ||
  status instanceof CoreNoAvailableProxies ||
  status instanceof CoreStopped;

const startErrorText = ({ code, rawMessage }: ConnectError) =>
  code === Code.Unavailable ? "background core is not started yet!" : rawMessage || "failed to start background core";
