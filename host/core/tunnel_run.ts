/*
 * Answers the background core's start, restart, hot reload and status calls and takes one tunnel
 * through its run states. The three changing calls share a queue; a start or reload reads the
 * profile, opens the local ports, loads the tunnel and returns a report, and connecting is left
 * until after that answer. The present state lives in one BehaviorSubject, which feeds the status
 * stream and decides what later steps may do. An abort controller stands for the present
 * configuration, so work for an earlier one can tell that it is over. A run that is refused or
 * breaks down tells its owner through the callback from the constructor.
 */
import { setMaxListeners } from "node:events";
import { readFile } from "node:fs/promises";
import type { MessageInitShape } from "@bufbuild/protobuf";
import { Code, ConnectError, type HandlerContext, type ServiceImpl } from "@connectrpc/connect";
import { BehaviorSubject, filter, firstValueFrom, Subject, takeUntil } from "rxjs";
import { TaskQueue } from "../../src/core/utils/async/task_queue.ts";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import {
  type CoreReportSchema,
  MessageType,
  RunState,
  type StartRequest,
} from "../../src/korvanecore/generated/kcore/lifecycle_pb.ts";
import type { CoreAlert } from "../../src/singbox/model/core_status.ts";
import { appPath } from "./app_path.ts";
import type { CoreContext, RunEnded } from "./core_context.ts";
import { lockedLine, type TextLock } from "./locked_text.ts";
import { streamOf } from "./observable_stream.ts";
import { afterAnswer } from "./run/after_answer.ts";
import { leaveCrash } from "./run/crash_files.ts";
import { LocalProxies, localPorts } from "./run/local_proxies.ts";
import { profileProxies } from "./run/profile_proxies.ts";
import { type ToStream, Tunnel } from "./run/tunnel.ts";

type Report = MessageInitShape<typeof CoreReportSchema>;

/** How the core answers a start that it refuses; the VPN service sends the other alerts before there is a core. */
const refusals = {
  emptyConfiguration: MessageType.EMPTY_CONFIGURATION,
  createService: MessageType.CREATE_SERVICE,
  startService: MessageType.START_SERVICE,
  alreadyStarted: MessageType.ALREADY_STARTED,
  startFailed: MessageType.START_FAILED,
} as const satisfies Partial<Record<CoreAlert, MessageType>>;

/**
 * The alert has to be a key of the table above, so a refusal without a message type does not
 * compile.
 */
type Refusal = { readonly alert: keyof typeof refusals; readonly message?: string };

/**
 * The states between which the proxies' answers move a run; in any other state #followProxies
 * leaves the status alone.
 */
const { WAITING, NO_AVAILABLE_PROXIES, STARTED } = RunState;

/** The background core's tunnel, from the start of the VPN service to its end. */
export class TunnelRun {
  readonly calls: Partial<ServiceImpl<typeof Core>>;
  readonly #context: CoreContext;
  readonly #ended: RunEnded;
  readonly #lock: TextLock;
  /**
   * A BehaviorSubject, so that a new watcher gets the present report at once and the methods can
   * read it back.
   */
  readonly #status = new BehaviorSubject<Report>({ state: RunState.STARTING });
  /**
   * A value completes the streams that are open at that moment, and new ones can follow. An error
   * makes the open streams fail, and later ones as well.
   */
  readonly #streamsEnd = new Subject<void>();
  readonly #ports = new LocalProxies();
  readonly #tunnel: Tunnel;
  /**
   * Shared by the calls that change the run and by its teardown, so that no two of them handle
   * #run and the ports at once.
   */
  readonly #changes = new TaskQueue();
  /** Ends what the present configuration keeps busy; none while the tunnel does not run. */
  #run?: AbortController;
  /** Nothing begins any more: the service ends too. */
  #isEnding = false;

  constructor(context: CoreContext, ended: RunEnded, lock: TextLock) {
    this.#context = context;
    this.#ended = ended;
    this.#lock = lock;
    this.#tunnel = new Tunnel(context);
    // Changes that come before a run connects have no effect, because the state is still STARTING.
    this.#tunnel.outbounds.changes.subscribe(() => this.#followProxies());
    const stream: ToStream = (values, { signal }) => streamOf(values.pipe(takeUntil(this.#streamsEnd)), signal);
    this.calls = {
      ...this.#tunnel.calls(stream),
      start: this.#change((request, call) => this.#start(request, call)),
      restart: this.#change((request, call) => this.#restart(request, call)),
      hotReload: this.#change((request, call) => this.#hotReload(request, call)),
      // Not queued, so that a page can watch while a start or reload is still at work.
      watchStatus: (_, call) => stream(this.#status, call),
    };
  }

  /** Takes the run through its last states and ends its streams and ports. */
  async stop() {
    // Set before the first wait: a start still in the queue then answers with the present status,
    // and a pending #connect returns without doing anything.
    this.#isEnding = true;
    const { scenarios } = this.#context;
    const over = this.#status.value.state === RunState.STOPPED; // refused or lost: its reason is the last word
    if (!over) this.#status.next({ state: RunState.STOPPING });
    if (scenarios.has("stop-slow")) await scenarios.wait(5000);
    // Holds the stop for as long as the scenario is on, which is why VpnService.close turns it off
    // first.
    await firstValueFrom(scenarios.active.pipe(filter((active) => !active.has("stop-hangs"))));
    // Queued, so that a change already at work finishes first and what it opened is torn down too.
    await this.#changes.run(() => this.#end());
    if (!over) this.#status.next({ state: RunState.STOPPED });
    // Comes after STOPPED, so that watchers get the last state before their streams complete.
    // After a crash it does nothing, since the subject has already failed.
    this.#streamsEnd.next();
  }

  /** One at a time, to its end: the page that called may be gone, and the next one calls anew meanwhile. */
  #change(action: (request: StartRequest, call: HandlerContext) => Promise<Report>) {
    return (request: StartRequest, call: HandlerContext) => {
      const checked = { ...request, path: appPath(this.#context.directories, request.path) };
      // The flag is read when the turn comes, not when the call arrives, so a change that waited
      // while the service ended touches nothing.
      return this.#changes.run(async () => (this.#isEnding ? this.#status.value : action(checked, call)));
    };
  }

  /**
   * Teardown and start happen within one turn of the queue, so no other change gets in between. A
   * refused restart returns before anything is touched, and the present run goes on.
   */
  async #restart(request: StartRequest, call: HandlerContext): Promise<Report> {
    if (this.#context.scenarios.has("restart-refused")) {
      const { state } = this.#status.value;
      return {
        state,
        messageType: MessageType.INVALID_SETTINGS,
        message: "the tunnel can't restart with these options",
      };
    }
    // Ends the old streams before the new run's first state goes out; a page has to watch again.
    this.#streamsEnd.next();
    // Set before the teardown, so that #followProxies ignores any changes that clearing the tunnel
    // sets off.
    this.#status.next({ state: RunState.STARTING });
    // Called directly, because this already holds a turn in the queue: a queued teardown would
    // wait for the very task that awaits it.
    await this.#end();
    return this.#start(request, call);
  }

  /**
   * Sets #run only once the profile is read and the ports are open, so a refused start leaves no
   * run behind.
   */
  async #start(request: StartRequest, call: HandlerContext): Promise<Report> {
    // A second start leaves the tunnel as it is and answers with its present state, such as
    // STARTED together with ALREADY_STARTED.
    if (this.#run) return { ...this.#status.value, messageType: MessageType.ALREADY_STARTED };
    const asked = this.#askedRefusal();
    if (asked) return this.#refuse(asked, call);
    const proxies = await this.#readProxies(request.path);
    if (!proxies) return this.#refuse({ alert: "emptyConfiguration" }, call);
    try {
      await this.#openPorts();
    } catch (error) {
      return this.#refuse({ alert: "startFailed", message: messageOf(error) }, call);
    }
    const run = newRun();
    this.#run = run;
    this.#tunnel.load(request, proxies);
    // The signal is that of this very run, so if a restart or stop comes first, the late connect
    // does nothing.
    afterAnswer(call, () => this.#connect(run.signal));
    return this.#status.value;
  }

  /**
   * Swaps the profile without completing the streams. The refusals come before the old run is
   * aborted, so that one goes on in its present state.
   */
  async #hotReload(request: StartRequest, call: HandlerContext): Promise<Report> {
    const { state } = this.#status.value;
    const refused = (messageType: MessageType, message?: string) => ({ state, messageType, message });
    if (!this.#run) return refused(MessageType.START_FAILED, "nothing runs");
    if (this.#context.scenarios.has("reload-refused")) {
      return refused(MessageType.INVALID_SETTINGS, "the options can't be taken over while the tunnel is up");
    }
    const proxies = await this.#readProxies(request.path);
    if (!proxies) return refused(MessageType.EMPTY_CONFIGURATION);
    try {
      await this.#openPorts();
    } catch (error) {
      return refused(MessageType.INVALID_SETTINGS, messageOf(error));
    }
    if (this.#isEnding) return this.#status.value; // stopped meanwhile
    // Also makes a pending #connect or #breakDown of the old configuration return, so neither can
    // act on the new one.
    this.#run.abort();
    const next = newRun();
    this.#run = next;
    this.#status.next({ state: RunState.HOT_RELOADING });
    this.#tunnel.load(request, proxies);
    afterAnswer(call, async () => {
      await this.#context.scenarios.wait(300, next.signal);
      this.#connect(next.signal);
    });
    return this.#status.value;
  }

  /** None for a missing file, for one without outbounds and endpoints, and for one that another key locked. */
  async #readProxies(path: string) {
    // A read error becomes empty text, so a missing file leads to a refusal and not to a failed
    // call.
    const text = await readFile(path, "utf8").catch(() => "");
    const locked = lockedLine(text);
    return profileProxies(locked ? (this.#lock.open(locked)?.content ?? "") : text);
  }

  /**
   * Works out the ports from the options current at this moment, so a restart or reload takes up
   * what has changed since.
   */
  #openPorts() {
    return this.#ports.open(localPorts(this.#context.settings.current));
  }

  #connect(signal: AbortSignal) {
    if (signal.aborted || this.#isEnding) return;
    // WAITING has to be set before the tunnel runs, because #followProxies ignores the answers in
    // the states before it.
    this.#status.next({ state: WAITING });
    void this.#tunnel.run(signal);
  }

  /** The state follows from what answers. */
  #followProxies() {
    const { state } = this.#status.value;
    if (state !== WAITING && state !== NO_AVAILABLE_PROXIES && state !== STARTED) return;
    const { anyAnswers, allTested } = this.#tunnel.outbounds;
    // One answer is enough for STARTED, but NO_AVAILABLE_PROXIES needs every test to be over. With
    // two of three proxies failed and one untested, WAITING stays; when the third fails too, it
    // gives way.
    const next = anyAnswers ? STARTED : allTested ? NO_AVAILABLE_PROXIES : state;
    // Without this, each change would repeat the state to the watchers, and each one in STARTED
    // would begin another breakdown.
    if (next === state) return;
    this.#status.next({ state: next });
    if (next === STARTED && this.#run) void this.#breakDown(this.#run.signal);
  }

  /** The scenarios that end a tunnel soon after it is up. */
  async #breakDown(signal: AbortSignal) {
    const { scenarios, directories } = this.#context;
    // The order decides when several are on: "service-lost" comes before "crash", and that before
    // "killed".
    const end = (["service-lost", "crash", "killed"] as const).find((name) => scenarios.has(name));
    if (!end) return;
    await scenarios.wait(3000, signal);
    if (signal.aborted) return;
    this.#isEnding = true;
    if (end === "service-lost") {
      this.#streamsEnd.next();
    } else {
      await leaveCrash(directories.workingDir, end);
      this.#streamsEnd.error(new ConnectError("the core is gone", Code.Unavailable));
    }
    // The streams are over by now, so no watcher sees this; it tells a later stop() that the last
    // word has been said.
    this.#status.next({ state: RunState.STOPPED });
    await this.#changes.run(() => this.#end());
    this.#ended("serviceLost");
  }

  #askedRefusal(): Refusal | undefined {
    const { scenarios } = this.#context;
    const tun = "start inbound/tun[tun-in]: configure tun interface: ";
    if (scenarios.has("start-tun-denied")) return { alert: "startFailed", message: `${tun}Access is denied.` };
    if (scenarios.has("start-tun-in-use")) {
      return { alert: "startFailed", message: `${tun}set ipv4 address: The object already exists.` };
    }
    // A scenario named "start-createService" gives the alert "createService" without a message.
    const alert = (Object.keys(refusals) as Refusal["alert"][]).find((alert) => scenarios.has(`start-${alert}`));
    return alert && { alert };
  }

  /** Answers why there is no run; then the service ends too. */
  #refuse({ alert, message }: Refusal, call: HandlerContext): Report {
    const report = { state: RunState.STOPPED, messageType: refusals[alert], message };
    this.#isEnding = true;
    // The callback leads to the server being closed, so it has to wait until the caller has its
    // answer.
    afterAnswer(call, () => {
      this.#status.next(report);
      this.#streamsEnd.next();
      this.#ended(alert, message);
    });
    return report;
  }

  async #end() {
    // Has to bear being run twice, since a stop can follow a breakdown that has already torn the
    // run down.
    this.#run?.abort();
    this.#run = undefined;
    this.#tunnel.clear();
    await this.#ports.open([]);
  }
}

function newRun() {
  const run = new AbortController();
  setMaxListeners(0, run.signal); // every test of a proxy waits on it
  return run;
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));
