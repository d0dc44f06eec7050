import type { MessageInitShape } from "@bufbuild/protobuf";
import { type Client, Code, type ConnectError, createClient } from "@connectrpc/connect";
import { BehaviorSubject, exhaustMap, filter, firstValueFrom, map, takeUntil, timer } from "rxjs";
import { infraLogger } from "../../core/logger/logger.ts";
import { isPortOpen } from "../../core/platform/is_port_open.ts";
import type { Platform } from "../../core/platform/platform.ts";
import { PlatformError } from "../../core/platform/platform_error.ts";
import { withTimeout } from "../../core/utils/async/with_timeout.ts";
import { sameValue } from "../../core/utils/same_value.ts";
import { Hello } from "../generated/hello/hello_pb.ts";
import { Core } from "../generated/kcore/core_pb.ts";
import type { ExportDiagnosticsRequestSchema } from "../generated/kcore/diagnostics_pb.ts";
import { errorText } from "../rpc_texts.ts";
import { type ClientIdentity, loadClientIdentity } from "./client_identity.ts";
import type { CoreClient, CoreInterface } from "./core_interface.ts";
import { createCoreTransport } from "./core_transport.ts";
import { CrashWatch } from "./crash_watch.ts";
import { type GrpcPorts, loadGrpcPorts, moveGrpcPort } from "./grpc_ports.ts";

/** Holds what is needed to reach the cores. It is loaded before any core runs. */
interface Endpoints {
  readonly identity: ClientIdentity;
  ports: GrpcPorts;
}

interface Clients {
  readonly front: CoreClient;
  readonly frontHello: Client<typeof Hello>;
  readonly background: CoreClient;
  /** The clients are reused as long as these values stay the same. */
  readonly createdWith: { readonly ports: GrpcPorts; readonly trust: string };
}

/** A stop that takes more milliseconds than this has failed. */
export const stopTimeout = 12_000;
export const stopTimeoutText = "managed core stop timed out after 12s";

const channel = "com.korvane.app/method";

const logger = infraLogger("CoreInterfaceMobile");

/** Reaches the two cores that the platform host starts and stops. Each serves its API on its own port. */
export class CoreInterfaceMobile implements CoreInterface {
  readonly isSingleChannel = false;
  readonly #platform: Platform;
  readonly #clients = new BehaviorSubject<Clients | undefined>(undefined);
  readonly #crashWatch = new CrashWatch();
  #endpoints: Promise<Endpoints> | undefined;

  /** Emits whenever the background core may have crashed or hung. */
  readonly coreCrashes = this.#crashWatch.suspicions.asObservable();
  /** Emits the background core's client as soon as there is one, and again whenever it is replaced. */
  readonly bgClients = this.#clients.pipe(
    filter((clients) => clients !== undefined),
    map(({ background }) => background),
  );

  constructor(platform: Platform) {
    this.#platform = platform;
  }

  get fgClient(): CoreClient {
    return this.#requiredClients.front;
  }

  get bgClient(): CoreClient {
    return this.#requiredClients.background;
  }

  get isSetUp(): boolean {
    return this.#clients.value !== undefined;
  }

  async backgroundDiagnostics(request: MessageInitShape<typeof ExportDiagnosticsRequestSchema>): Promise<Uint8Array> {
    return (await this.bgClient.exportDiagnostics(request, { timeoutMs: 5000 })).content;
  }

  async killSwitchChanged(_killSwitch: boolean, _allowLan: boolean): Promise<void> {}

  async quit(): Promise<void> {}

  /** Greets the front core of an earlier set-up. It counts as busy if it doesn't answer within a second. */
  async greetFront(): Promise<"alive" | "busy" | "gone"> {
    if (!this.#clients.value) return "gone";
    const greeting = this.#clients.value.frontHello.greet({}, { timeoutMs: 1000 });
    return greeting.then(
      () => "alive",
      ({ code }: ConnectError) => (code === Code.Unavailable ? "gone" : "busy"),
    );
  }

  async startFront(): Promise<void> {
    const endpoints = await this.#loadEndpoints();
    const clientCertificate = endpoints.identity.certificate;
    await this.#bind("front", (port) => this.#platform.channels.invoke(channel, "setup", { port, clientCertificate }));
    if (!(await this.#waitForPort(endpoints.ports.front, true, 10_000)))
      throw new Error("the core did not open its port");
    this.#createClients(endpoints, String(await this.#platform.channels.invoke(channel, "get_grpc_server_public_key")));
    await this.#requiredClients.frontHello.greet({}, { timeoutMs: 3000 });
  }

  /** Asks the host to start the VPN service with the background core, and returns whether it is running. */
  async startService(path: string, name: string, isCancelled: () => boolean): Promise<boolean> {
    this.#crashWatch.runEnded();
    const { identity } = await this.#loadEndpoints();
    const profile = { clientCertificate: identity.certificate, path, name };
    // A start that is sent after the user's stop would bring the service up again.
    const start = async (port: number) =>
      !isCancelled() && this.#platform.channels.invoke(channel, "start", { port, ...profile });
    return (await this.#bind("background", start)) === true;
  }

  /** Must be called after the background core has answered a start or a restart. */
  runStarted(): void {
    this.#crashWatch.runStarted();
  }

  /**
   * Asks the host to stop the tunnel, the background core and its service. It throws only if that request fails or
   * times out and the core's port is still open.
   */
  async stopService(): Promise<void> {
    const { ports } = await this.#loadEndpoints();
    await this.#crashWatch.watchStop(async (suspect) => {
      try {
        await withTimeout(this.#platform.channels.invoke(channel, "stop"), stopTimeout, stopTimeoutText);
      } catch (error) {
        logger.warning(errorText(error));
        if (await isPortOpen(this.#platform.network, ports.background)) throw error;
        return;
      }
      if (!(await this.#waitForPort(ports.background, false, 1000))) suspect();
    });
  }

  dispose(): void {
    this.#crashWatch.runEnded();
  }

  get #requiredClients(): Clients {
    if (!this.#clients.value) throw new Error("the core is not set up yet");
    return this.#clients.value;
  }

  /** Loads the identity and the ports once. After a failure, the next call tries again. */
  #loadEndpoints(): Promise<Endpoints> {
    const load = async () => ({
      identity: await loadClientIdentity(this.#platform.files),
      ports: await loadGrpcPorts(this.#platform),
    });
    this.#endpoints ??= load().catch((error) => {
      this.#endpoints = undefined;
      throw error;
    });
    return this.#endpoints;
  }

  /** Calls `open` with a core's port, and once more with the next free port if that one is in use. */
  async #bind(which: keyof GrpcPorts, open: (port: number) => Promise<unknown>) {
    const endpoints = await this.#loadEndpoints();
    try {
      return await open(endpoints.ports[which]);
    } catch (error) {
      if (!(error instanceof PlatformError && error.code === "port_in_use")) throw error;
      endpoints.ports = await moveGrpcPort(this.#platform, endpoints.ports, which);
      if (this.#clients.value) this.#createClients(endpoints, this.#clients.value.createdWith.trust);
      return open(endpoints.ports[which]);
    }
  }

  /** `trust` is the only server certificate that the clients accept. */
  #createClients({ identity, ports }: Endpoints, trust: string) {
    const createdWith = { ports, trust };
    if (sameValue(createdWith, this.#clients.value?.createdWith)) return;
    const transportTo = (port: number) => createCoreTransport(this.#platform.network, port, { ...identity, trust });
    const front = transportTo(ports.front);
    this.#clients.next({
      front: createClient(Core, front),
      frontHello: createClient(Hello, front),
      background: createClient(Core, transportTo(ports.background)),
      createdWith,
    });
  }

  /** Polls a port until it is open, or closed, and returns false if the time runs out first. */
  #waitForPort(port: number, shouldBeOpen: boolean, milliseconds: number) {
    const reached = timer(0, 100).pipe(
      exhaustMap(() => isPortOpen(this.#platform.network, port)),
      filter((isOpen) => isOpen === shouldBeOpen),
      map(() => true),
      takeUntil(timer(milliseconds)),
    );
    return firstValueFrom(reached, { defaultValue: false });
  }
}
