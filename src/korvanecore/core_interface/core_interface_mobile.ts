import type { MessageInitShape } from "@bufbuild/protobuf";
import { type Client, createClient } from "@connectrpc/connect";
import { BehaviorSubject, exhaustMap, filter, firstValueFrom, map, takeUntil, timer } from "rxjs";
import { infraLogger } from "../../core/logger/logger.ts";
import { isPortOpen } from "../../core/platform/is_port_open.ts";
import type { Platform } from "../../core/platform/platform.ts";
import { PlatformError } from "../../core/platform/platform_error.ts";
import { inTime } from "../../core/utils/in_time.ts";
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

/** What is known before any core runs. */
interface Link {
  readonly identity: ClientIdentity;
  ports: GrpcPorts;
}

interface Clients {
  readonly front: CoreClient;
  readonly frontHello: Client<typeof Hello>;
  readonly background: CoreClient;
  /** While these stay the same, so do the clients. */
  readonly madeFor: { readonly ports: GrpcPorts; readonly trust: string };
}

/** A stop that takes more milliseconds than this has failed. */
export const stopTimeout = 12_000;
export const stopTimeoutText = "managed core stop timed out after 12s";

const channel = "com.korvane.app/method";

const logger = infraLogger("CoreInterfaceMobile");

/** Two cores, which the platform host starts and stops; each serves its API on a port of its own. */
export class CoreInterfaceMobile implements CoreInterface {
  readonly isSingleChannel = false;
  readonly #platform: Platform;
  readonly #clients = new BehaviorSubject<Clients | undefined>(undefined);
  readonly #crashWatch = new CrashWatch();
  #link: Promise<Link> | undefined;

  /** Each event is a suspicion that the background core crashed or hung. */
  readonly coreCrashes = this.#crashWatch.suspicions.asObservable();
  /** The background core's client as soon as there is one, and each one made anew. */
  readonly bgClients = this.#clients.pipe(
    filter((clients) => clients !== undefined),
    map(({ background }) => background),
  );

  constructor(platform: Platform) {
    this.#platform = platform;
  }

  get fgClient(): CoreClient {
    return this.#madeClients.front;
  }

  get bgClient(): CoreClient {
    return this.#madeClients.background;
  }

  get isSetUp(): boolean {
    return this.#clients.value !== undefined;
  }

  async backgroundDiagnostics(request: MessageInitShape<typeof ExportDiagnosticsRequestSchema>): Promise<Uint8Array> {
    return (await this.bgClient.exportDiagnostics(request, { timeoutMs: 5000 })).content;
  }

  async killSwitchChanged(_killSwitch: boolean, _allowLan: boolean): Promise<void> {}

  async quit(): Promise<void> {}

  /** Whether a front core of an earlier set-up still answers. */
  async isFrontAlive(): Promise<boolean> {
    if (!this.#clients.value) return false;
    const greeting = this.#clients.value.frontHello.greet({}, { timeoutMs: 1000 });
    return greeting.then(
      () => true,
      () => false,
    );
  }

  async startFront(): Promise<void> {
    const link = await this.#load();
    const clientCertificate = link.identity.certificate;
    await this.#bind("front", (port) => this.#platform.channels.invoke(channel, "setup", { port, clientCertificate }));
    if (!(await this.#portTurns(link.ports.front, true, 10_000))) throw new Error("the core did not open its port");
    this.#connect(link, String(await this.#platform.channels.invoke(channel, "get_grpc_server_public_key")));
    await this.#madeClients.frontHello.greet({}, { timeoutMs: 3000 });
  }

  /** Has the host start the VPN service with the background core; tells whether it runs. */
  async startService(path: string, name: string, isOvertaken: () => boolean): Promise<boolean> {
    this.#crashWatch.runEnds();
    const { identity } = await this.#load();
    const profile = { clientCertificate: identity.certificate, path, name };
    // The host may have been told to stop already, and would start again.
    const start = async (port: number) =>
      !isOvertaken() && this.#platform.channels.invoke(channel, "start", { port, ...profile });
    return (await this.#bind("background", start)) === true;
  }

  /** To be called when the core has taken a new run. */
  runStarted(): void {
    this.#crashWatch.runStarted();
  }

  /** Has the host end the tunnel, the background core and its service; fails while the core still answers. */
  async stopService(): Promise<void> {
    const { ports } = await this.#load();
    await this.#crashWatch.watchStop(async (suspect) => {
      try {
        await inTime(this.#platform.channels.invoke(channel, "stop"), stopTimeout, stopTimeoutText);
      } catch (error) {
        logger.warning(errorText(error));
        if (await isPortOpen(this.#platform.network, ports.background)) throw error;
        return;
      }
      if (!(await this.#portTurns(ports.background, false, 1000))) suspect();
    });
  }

  dispose(): void {
    this.#crashWatch.runEnds();
  }

  get #madeClients(): Clients {
    if (!this.#clients.value) throw new Error("the core is not set up yet");
    return this.#clients.value;
  }

  /** Identity and ports stay for the run; only what could not be loaded is tried again. */
  #load(): Promise<Link> {
    const load = async () => ({
      identity: await loadClientIdentity(this.#platform.files),
      ports: await loadGrpcPorts(this.#platform),
    });
    this.#link ??= load().catch((error) => {
      this.#link = undefined;
      throw error;
    });
    return this.#link;
  }

  /** Has the host open a core's port, or the next one when that is taken. */
  async #bind(which: keyof GrpcPorts, open: (port: number) => Promise<unknown>) {
    const link = await this.#load();
    try {
      return await open(link.ports[which]);
    } catch (error) {
      if (!(error instanceof PlatformError && error.code === "port_in_use")) throw error;
      link.ports = await moveGrpcPort(this.#platform, link.ports, which);
      if (this.#clients.value) this.#connect(link, this.#clients.value.madeFor.trust);
      return open(link.ports[which]);
    }
  }

  /** `trust` is the only certificate that the cores may show. */
  #connect({ identity, ports }: Link, trust: string) {
    const madeFor = { ports, trust };
    if (sameValue(madeFor, this.#clients.value?.madeFor)) return;
    const to = (port: number) => createCoreTransport(this.#platform.network, port, { ...identity, trust });
    const front = to(ports.front);
    this.#clients.next({
      front: createClient(Core, front),
      frontHello: createClient(Hello, front),
      background: createClient(Core, to(ports.background)),
      madeFor,
    });
  }

  /** Whether the port opens, or closes, in time. */
  #portTurns(port: number, toOpen: boolean, milliseconds: number) {
    const turns = timer(0, 100).pipe(
      exhaustMap(() => isPortOpen(this.#platform.network, port)),
      filter((isOpen) => isOpen === toOpen),
      map(() => true),
      takeUntil(timer(milliseconds)),
    );
    return firstValueFrom(turns, { defaultValue: false });
  }
}
