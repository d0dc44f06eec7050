/*
 * Runs the two cores behind the app's platform channels: a front server for profiles, options and
 * reports, and a background server that carries the tunnel. Each side has its own task queue, so a
 * setup and a start may overlap, while starts, stops and unasked ends of the tunnel follow one
 * another. Both cores share the directories, scenarios, log and text lock, but each has its own
 * options, and the background core takes over the front's when it starts. Status and alerts go out
 * through subjects, and a run that ends by itself comes back through a callback that closes its
 * server.
 */
import { X509Certificate } from "node:crypto";
import { join } from "node:path";
import type { ServiceImpl } from "@connectrpc/connect";
import { BehaviorSubject, type Observable, Subject } from "rxjs";
import type { CoreArguments, EventChannels, ServiceStatus } from "../../src/core/platform/channel_table.ts";
import { TaskQueue } from "../../src/core/utils/async/task_queue.ts";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import type { CoreAlert } from "../../src/singbox/model/core_status.ts";
import type { CoreContext, CoreDirectories } from "./core_context.ts";
import { CoreLog } from "./core_log.ts";
import { CoreServer } from "./core_server.ts";
import { frontCalls } from "./front_calls.ts";
import { TextLock } from "./locked_text.ts";
import { makerKey } from "./maker_key.ts";
import { networkReportCalls } from "./network_reports.ts";
import { profileCalls } from "./profile_calls.ts";
import { protectionCalls } from "./protection_calls.ts";
import type { Scenarios } from "./scenarios.ts";
import { makeServerCertificate } from "./server_certificate.ts";
import { sharedCalls } from "./shared_calls.ts";
import { TunnelRun } from "./tunnel_run.ts";

export interface VpnServiceSettings {
  /** What this host's copies of the app lock and open texts with. */
  readonly appKey: string;
  /** Where the code host keeps raw files. */
  readonly rawFiles: string;
  /** Whose eyes diagnostics are for, PEM. */
  readonly diagnosticsKey: string;
}

/**
 * Stands in field by field for whatever the constructor's options leave out.
 */
const defaultSettings: VpnServiceSettings = {
  appKey: "the development host's own key",
  rawFiles: "https://raw.githubusercontent.com/",
  diagnosticsKey: makerKey,
};

type ServiceAlert = EventChannels["com.korvane.app/service.alerts"];

/**
 * Set as a pair once the port is bound and dropped once the server is closed, so its presence
 * means that the service is up.
 */
interface Tunnel {
  readonly run: TunnelRun;
  readonly server: CoreServer;
}

/** Refusals that come from the system, before there is a core that could answer. */
const systemRefusals = [
  "requestVPNPermission",
  "requestNotificationPermission",
  "startCommandServer",
  "serviceLost",
  "unknown",
] as const satisfies CoreAlert[];

/** A key takes a moment to make, so the devices of one process share it. */
const identity = makeServerCertificate();

/** The platform host's side of the core: starts and stops both cores, and reports on the VPN service. */
export class VpnService {
  readonly #scenarios: Scenarios;
  readonly #directories: CoreDirectories;
  readonly #hostSettings: VpnServiceSettings;
  /**
   * The contexts hold these very objects and only `current` is replaced, so a core that already
   * runs sees new options too.
   */
  readonly #coreSettings: Record<"front" | "background", CoreContext["settings"]> = {
    front: { current: {} },
    background: { current: {} },
  };
  readonly #lock: TextLock;
  /**
   * Replays the present status to each new subscriber, whereas an alert reaches only those already
   * listening.
   */
  readonly #status = new BehaviorSubject<{ readonly status: ServiceStatus }>({ status: "stopped" });
  readonly #alerts = new Subject<ServiceAlert>();
  readonly #frontTasks = new TaskQueue();
  readonly #tunnelTasks = new TaskQueue();
  #front: CoreServer | undefined;
  #tunnel: Tunnel | undefined;

  readonly status: Observable<{ readonly status: ServiceStatus }> = this.#status.asObservable();
  readonly alerts: Observable<ServiceAlert> = this.#alerts.asObservable();
  /** What both cores write. */
  readonly log: CoreLog;

  constructor(options: {
    readonly directories: CoreDirectories;
    readonly scenarios: Scenarios;
    readonly settings?: Partial<VpnServiceSettings>;
  }) {
    this.#directories = options.directories;
    this.#scenarios = options.scenarios;
    this.#hostSettings = { ...defaultSettings, ...options.settings };
    this.#lock = new TextLock(this.#hostSettings.appKey);
    this.log = new CoreLog(join(options.directories.workingDir, "data", "box.log"));
  }

  setUp(args: CoreArguments) {
    return this.#frontTasks.run(() => this.#setUp(args));
  }

  async serverCertificate() {
    return (await identity).certificate;
  }

  /**
   * Resolves to true when the tunnel's server is up, even from an earlier start, and to false when
   * the system refuses. It rejects when the server can't be opened, for instance on a taken port.
   */
  start(args: CoreArguments) {
    return this.#tunnelTasks.run(() => this.#start(args));
  }

  stop() {
    return this.#tunnelTasks.run(() => this.#stop());
  }

  /** The options that a core was given last. */
  settingsOf(core: "front" | "background") {
    return this.#coreSettings[core].current;
  }

  async close() {
    // With "stop-hangs" still on, the stop below would never finish.
    for (const name of ["stop-slow", "stop-hangs"]) this.#scenarios.turn(name, false);
    await Promise.all([this.#front?.close(), this.stop()]);
  }

  async #setUp(args: CoreArguments) {
    // The old server goes first, since a repeated setup may ask for the same port.
    await this.#front?.close();
    // The setup still resolves as usual, but no front server listens afterwards.
    if (this.#scenarios.has("front-dead")) return null;
    const { certificate } = await identity;
    const context = this.#contextOf("front");
    const publicKey = new X509Certificate(certificate).publicKey.export({ type: "spki", format: "pem" }).toString();
    this.#front = await this.#open("front", args, {
      ...frontCalls({
        context,
        log: this.log,
        lock: this.#lock,
        rawFiles: this.#hostSettings.rawFiles,
        // Looks up #front when it is called, because the server does not exist yet while its calls
        // are put together.
        close: () => void this.#front?.close(),
      }),
      ...profileCalls(context, this.#lock),
      ...protectionCalls(this.#lock, publicKey),
      ...networkReportCalls(context),
    });
    return null;
  }

  async #start(args: CoreArguments) {
    if (this.#tunnel) return true;
    // The first match in the order of the list counts. A scenario "start-unknown" gives the events
    // "starting", the alert "unknown" and "stopped", and no port is opened.
    const refusal = systemRefusals.find((alert) => this.#scenarios.has(`start-${alert}`));
    if (refusal) {
      this.#report("starting");
      this.#alerts.next({ alert: refusal });
      this.#report("stopped");
      return false;
    }
    // The app sent its options before there was a background core to take them.
    this.#coreSettings.background.current = this.#coreSettings.front.current;
    // The callback may name `run` before it is assigned, since TunnelRun calls it only in answer
    // to a later start or breakdown.
    const run = new TunnelRun(
      this.#contextOf("background"),
      (alert, message) => this.#ended(run, { alert, message }),
      this.#lock,
    );
    // No status before the port is bound: the app tries another one without telling the user.
    const server = await this.#open("background", args, run.calls);
    // Kept only after the server has opened: if that fails, #tunnel stays empty and the next start
    // can try again.
    this.#tunnel = { run, server };
    this.#report("starting");
    this.#report("started");
    return true;
  }

  async #stop() {
    if (!this.#tunnel) return null;
    const { run, server } = this.#tunnel;
    this.#report("stopping");
    // The run ends before its server closes, so that watchers can still receive STOPPING and
    // STOPPED.
    await run.stop();
    await server.close();
    this.#tunnel = undefined;
    this.#report("stopped");
    return null;
  }

  /** The run was refused or ended by itself, and the service goes with it. */
  #ended(run: TunnelRun, alert: ServiceAlert) {
    // Queued behind any start or stop at work, so it never closes a server in the middle of one.
    return this.#tunnelTasks.run(async () => {
      // By the time of its turn, a stop may have removed this run and a start put another in its
      // place. Comparing the runs keeps a late end from closing the newer server.
      if (this.#tunnel?.run !== run) return;
      const { server } = this.#tunnel;
      // The alert goes out before "stopped", so that the app learns the reason first. The run
      // itself needs no stop here, as it has reported its own end.
      this.#alerts.next(alert);
      await server.close();
      this.#tunnel = undefined;
      this.#report("stopped");
    });
  }

  async #open(core: "front" | "background", args: CoreArguments, calls: Partial<ServiceImpl<typeof Core>>) {
    const shared = sharedCalls({
      core,
      context: this.#contextOf(core),
      logFile: this.log.file,
      diagnosticsKey: this.#hostSettings.diagnosticsKey,
    });
    // The shared calls are spread last, so they win over a core's own call of the same name.
    return CoreServer.open({
      port: args.port,
      clientCertificate: args.clientCertificate,
      identity: await identity,
      scenarios: this.#scenarios,
      calls: { ...calls, ...shared },
    });
  }

  /**
   * Makes a new object each time, but contexts of one core share their options holder and so agree
   * on the options.
   */
  #contextOf(core: "front" | "background"): CoreContext {
    return {
      directories: this.#directories,
      scenarios: this.#scenarios,
      settings: this.#coreSettings[core],
      log: this.log.write,
    };
  }

  /**
   * Writing to the log as well is what lets the front core's watchLogs show changes of the
   * service.
   */
  #report(status: ServiceStatus) {
    this.log.write({ type: "service", level: "info", message: `the VPN service is ${status}` });
    this.#status.next({ status });
  }
}
