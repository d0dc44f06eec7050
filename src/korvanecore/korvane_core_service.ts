import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { type CallOptions, Code, type ConnectError } from "@connectrpc/connect";
import { defer, EMPTY, type Observable, startWith, tap } from "rxjs";
import type { Headers } from "../core/platform/network.ts";
import { failure, type Result, success } from "../core/utils/result.ts";
import type { SingboxConfigOption } from "../singbox/model/singbox_config_option.ts";
import { callStream } from "./call_stream.ts";
import { changeSettings } from "./change_settings.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { CoreLink } from "./core_link.ts";
import { type Response, ResponseCode, ResponseCodeSchema } from "./generated/kcommon/common_pb.ts";
import type { ConnectionList, RouteTestResponse } from "./generated/kcore/connections_pb.ts";
import type {
  CrashReport,
  ExportDiagnosticsRequestSchema,
  ExportDiagnosticsResponse,
} from "./generated/kcore/diagnostics_pb.ts";
import type { FetchUrlResponse } from "./generated/kcore/fetch_pb.ts";
import type { SystemInfo } from "./generated/kcore/lifecycle_pb.ts";
import type {
  FilternetReportEvent,
  FilternetReportRequestSchema,
  LANIPResponse,
  NetworkCheckReport,
} from "./generated/kcore/network_tests_pb.ts";
import { type OutboundGroupList, OutboundGroupListSchema } from "./generated/kcore/outbounds_pb.ts";
import type {
  ConfigEncryptResponse,
  ConfigInspectResponse,
  EncodifyDecodeResponse,
  EncodifyEncodeResponse,
  ParseResponse,
} from "./generated/kcore/profile_pb.ts";
import type { ServiceCheckReport } from "./generated/kcore/service_check_pb.ts";
import { enumName, errorText } from "./rpc_texts.ts";

/** Calls to the front core are queued, so one that gets no answer must time out or it would block the rest. */
const queuedCall = { timeoutMs: 30_000 };
const quickCall = { timeoutMs: 1000 };

const bytesOf = (text: string) => new TextEncoder().encode(text);

/** Why a profile's content was not taken. */
interface InvalidContent {
  readonly message: string;
  /** The core has read the content and can't use it; else the options or the core itself are to blame. */
  readonly isContentBad: boolean;
}

/**
 * The app's only entry point to the cores. A call to the front core waits until that core is set up. A call to the
 * background core fails at once when that core is not running.
 */
export class KorvaneCoreService extends CoreLink {
  /** Begins the set-up before `init` is called. */
  prepare(): void {
    this.front.prepare();
  }

  /** Sets the cores up, unless that has succeeded before. A front core that has failed gets another try beside it. */
  async ensureSetUp(): Promise<Result<void, string>> {
    if (!this.coreInterface.isSetUp) return this.setup();
    void this.front.hasFailed().then((hasFailed) => (hasFailed ? this.setup() : undefined));
    return success();
  }

  /** Gives the options to both cores. A front core that is closed gets them when it is opened. */
  async changeOptions(options: SingboxConfigOption): Promise<Result<void, string>> {
    this.logger.debug("changing options");
    const frontResult = await this.front.changeOptions(options).catch(asFailure);
    if (!frontResult.ok) return frontResult;
    return changeSettings(this.coreInterface.bgClient, options).catch((error: ConnectError) => {
      if (error.code !== Code.Unavailable) return asFailure(error);
      this.logger.debug(`background core is not started yet! ${errorText(error)}`);
      return success();
    });
  }

  /** Waits for the front core and keeps it open until the work is done, although the user may leave the app meanwhile. */
  keepFrontOpen<T>(work: () => Promise<T>, cancel?: AbortSignal): Promise<T> {
    return this.front.transfer(work, cancel);
  }

  /** Validates the content of `tempPath` with its profile's options, and writes it to `configPath` if it is valid. */
  async validateConfigByPath(
    configPath: string,
    tempPath: string,
    hwid: string,
    { options }: { readonly options?: SingboxConfigOption } = {},
  ): Promise<Result<void, InvalidContent>> {
    const refuse = (message: string, isContentBad: boolean) => failure({ message, isContentBad });
    const check = async (core: CoreClient): Promise<Result<void, InvalidContent>> => {
      const applied = options ? await changeSettings(core, options) : success();
      if (!applied.ok) return refuse(applied.failure, false);
      const { code, message } = await core.parse({ configPath, tempPath, hwid }, queuedCall);
      return code === ResponseCode.OK ? success() : refuse(message || enumName(ResponseCodeSchema, code), true);
    };
    return this.front.call(check).catch((error) => refuse(errorText(error), false));
  }

  /** Returns the engine's full configuration for a profile, as JSON. */
  async generateFullConfigByPath(configPath: string): Promise<Result<string, string>> {
    const parse = async (core: CoreClient) => {
      const parsed = await core.parse({ configPath }, queuedCall);
      const reply = replyOf(parsed);
      return reply.ok ? success(parsed.content) : reply;
    };
    return this.front.call(parse).catch(asFailure);
  }

  /** Turns a protected configuration file back into a normal one. The code AUTH_NEED means a wrong password. */
  unlockConfigByPath(path: string, password: string): Promise<ParseResponse> {
    return this.front.call((core) => core.parse({ tempPath: path, configPath: path, password }, queuedCall));
  }

  configInspect(text: string): Promise<ConfigInspectResponse> {
    return this.front.call((core) => core.configInspect({ content: bytesOf(text) }, queuedCall));
  }

  configEncrypt(text: string, mode: string, password: string): Promise<ConfigEncryptResponse> {
    return this.front.call((core) => core.configEncrypt({ content: bytesOf(text), mode, password }, queuedCall));
  }

  encodifyEncode(
    text: string,
    method: string,
    lang: string,
    secret: string,
    carrier: string,
  ): Promise<EncodifyEncodeResponse> {
    const request = { content: bytesOf(text), method, lang, secret, carrier };
    return this.front.call((core) => core.encodifyEncode(request, queuedCall));
  }

  encodifyDecode(text: string, secrets: readonly string[]): Promise<EncodifyDecodeResponse> {
    const request = { content: bytesOf(text), secrets: [...secrets] };
    return this.front.call((core) => core.encodifyDecode(request, queuedCall));
  }

  async getLANIP(): Promise<Result<LANIPResponse, string>> {
    return this.front
      .transfer((core) => core.getLANIP({}, { timeoutMs: 30_000 }))
      .then(success<LANIPResponse>, this.#logAndFail("failed to get LAN IP"));
  }

  async listCrashReports(): Promise<readonly CrashReport[]> {
    return (await this.front.call((core) => core.listCrashReports({}, queuedCall))).reports;
  }

  /** Packing can take long, so this call runs outside the queue and has no timeout. */
  async exportDiagnostics(
    request: MessageInitShape<typeof ExportDiagnosticsRequestSchema>,
  ): Promise<ExportDiagnosticsResponse> {
    return this.front.transfer((core) => core.exportDiagnostics(request));
  }

  /** Downloads through the front core. HTTP errors and failed downloads are in the response; only RPC errors throw. */
  async fetchUrl(
    url: string,
    timeout: number,
    userAgent: string,
    { headers = [], cancel }: { readonly headers?: Headers; readonly cancel?: AbortSignal } = {},
  ): Promise<FetchUrlResponse> {
    const send = (core: CoreClient) =>
      core.fetchUrl(
        {
          url,
          headers: headers.map(([name, value]) => ({ name, value })),
          timeoutMs: timeout,
          userAgent,
          githubProxy: this.options.githubProxy().trim(),
        },
        { timeoutMs: timeout + 5000, signal: cancel },
      );
    return this.front.transfer(send, cancel);
  }

  selectOutbound(groupTag: string, outboundTag: string): Promise<Result<void, string>> {
    this.logger.debug("selecting outbound");
    return this.#command("error selecting outbound", (core) =>
      core.selectOutbound({ groupTag, outboundTag }, quickCall),
    );
  }

  /** Tests a group or an outbound, the proxy in use for an empty tag, or just the outbounds in `tags`. */
  urlTest(tag: string, tags: readonly string[] = []): Promise<Result<void, string>> {
    this.logger.debug("url test");
    return this.#command("error in url test", (core) => core.urlTest({ tag, tags: [...tags] }, quickCall));
  }

  /** `size` is in bytes. */
  speedTest(tag: string, size: number, download: boolean): Promise<Result<void, string>> {
    const request = { tag, size: BigInt(size) };
    return this.#command("error in speed test", (core) =>
      download ? core.downloadTest(request, quickCall) : core.uploadTest(request, quickCall),
    );
  }

  startDeepSearch(tag: string): Promise<Result<void, string>> {
    this.logger.debug("starting deep search");
    return this.#command("error starting deep search", (core) => core.startDeepSearch({ tag }, quickCall));
  }

  async clearSpeedTests(): Promise<Result<void, string>> {
    return replyOf(await this.coreInterface.bgClient.clearSpeedTests({}));
  }

  async clearUsedMarks(): Promise<Result<void, string>> {
    return replyOf(await this.coreInterface.bgClient.clearUsedMarks({}));
  }

  /** Closes one connection, or all of them if no id is given. */
  async closeConnection(id?: string): Promise<Result<void, string>> {
    const request = id === undefined ? { all: true } : { id };
    return this.coreInterface.bgClient
      .closeConnection(request, { timeoutMs: 3000 })
      .then(replyOf, this.#logAndFail("closing a connection failed"));
  }

  /** Asks which route a connection to the target would take. */
  async testRoute(target: string, process: string): Promise<Result<RouteTestResponse, string>> {
    return this.coreInterface.bgClient
      .testRoute({ target, network: "tcp", process }, { timeoutMs: 20_000 })
      .then(success<RouteTestResponse>, this.#logAndFail("route test failed"));
  }

  watchStats(): Observable<SystemInfo> {
    this.logger.debug("watching stats");
    try {
      const core = this.coreInterface.bgClient;
      return callStream((signal) => core.getSystemInfoStream({}, { signal }));
    } catch (error) {
      this.logger.error(`error watching stats: ${errorText(error)}`);
      throw error;
    }
  }

  watchConnections(): Observable<ConnectionList> {
    this.logger.debug("watching connections");
    const core = this.coreInterface.bgClient;
    return callStream((signal) => core.connectionsListener({ intervalMs: 1000 }, { signal }));
  }

  /** Streams the groups in use. It starts with the current run's last list, so that views don't go blank meanwhile. */
  watchActiveGroups(): Observable<OutboundGroupList> {
    this.logger.info("watching active groups");
    const groups = this.#groupStream("error watching active groups", (core, options) =>
      core.mainOutboundsInfo({}, options),
    );
    if (!groups) return EMPTY;
    const cached = groups.pipe(
      tap((list) => {
        this.activeGroups = list;
      }),
    );
    return defer(() => cached.pipe(startWith(this.activeGroups ?? create(OutboundGroupListSchema))));
  }

  /** Streams every group with all its members. */
  watchGroups(): Observable<OutboundGroupList> {
    this.logger.debug("watching group");
    return this.#groupStream("error watching group", (core, options) => core.outboundsInfo({}, options)) ?? EMPTY;
  }

  checkServices(tag: string): Observable<ServiceCheckReport> {
    this.logger.debug("checking services");
    const core = this.coreInterface.bgClient;
    return callStream((signal) => core.checkServices({ tag }, { signal }));
  }

  networkCheck(): Observable<NetworkCheckReport> {
    this.logger.debug("checking the network");
    return this.#frontStream((core, signal) => core.networkCheck({}, { signal }));
  }

  filternetReport(request: MessageInitShape<typeof FilternetReportRequestSchema>): Observable<FilternetReportEvent> {
    this.logger.debug(`running the filternet report, region ${request.region}`);
    return this.#frontStream((core, signal) => core.filternetReport(request, { signal }));
  }

  /** Returns an error handler that logs the error after `logMessage` and turns it into a failure. */
  #logAndFail(logMessage: string) {
    return (error: unknown) => {
      this.logger.warning(`${logMessage}: ${errorText(error)}`);
      return asFailure(error);
    };
  }

  async #command(logMessage: string, send: (core: CoreClient) => Promise<Response>): Promise<Result<void, string>> {
    try {
      return replyOf(await send(this.coreInterface.bgClient));
    } catch (error) {
      this.logger.warning(`${logMessage}: ${errorText(error)}`);
      throw error;
    }
  }

  /** Opens a stream of groups from the background core, or returns undefined before the first set-up. */
  #groupStream(logMessage: string, open: (core: CoreClient, options: CallOptions) => AsyncIterable<OutboundGroupList>) {
    if (!this.coreInterface.isSetUp) {
      this.logger.debug("core is not initialized, returning empty group stream");
      return undefined;
    }
    const core = this.coreInterface.bgClient;
    return defer(() => {
      let isOpen = false;
      return callStream((signal) => open(core, { signal })).pipe(
        tap({
          next: () => {
            isOpen = true;
          },
          error: (error) => {
            if (!isOpen) this.logger.error(`${logMessage}: ${errorText(error)}`);
          },
        }),
      );
    });
  }

  #frontStream<T>(open: (core: CoreClient, signal: AbortSignal) => AsyncIterable<T>): Observable<T> {
    const { front, coreInterface } = this;
    return callStream(async function* (signal) {
      const release = await front.hold(signal);
      try {
        yield* open(coreInterface.fgClient, signal);
      } finally {
        release();
      }
    });
  }
}

const replyOf = ({ code, message }: Pick<Response, "code" | "message">): Result<void, string> =>
  code === ResponseCode.OK ? success() : failure(`${enumName(ResponseCodeSchema, code)} ${message}`);

const asFailure = (error: unknown) => failure(errorText(error));
