/*
 * Holds the state of one tunnel and turns it into the answers and streams of the core's calls.
 * `load` fills the outbounds from a profile, `run` starts the delay tests and the hop and then
 * lets a second pass at a time until its signal aborts, and `clear` saves the findings and empties
 * the state. The handlers made by `calls` work on the same outbounds, traffic and connections as
 * those seconds do, so a change made by either shows in the open streams. Tests started by a call
 * get the signal of the latest run.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import { Code, ConnectError, type HandlerContext, type ServiceImpl } from "@connectrpc/connect";
import { BehaviorSubject, map, type Observable, startWith, throttleTime, timer } from "rxjs";
import { ResponseCode, type ResponseSchema } from "../../../src/korvanecore/generated/kcommon/common_pb.ts";
import type { Core } from "../../../src/korvanecore/generated/kcore/core_pb.ts";
import type { StartRequest, SystemInfoSchema } from "../../../src/korvanecore/generated/kcore/lifecycle_pb.ts";
import {
  type OutboundInfo,
  type SelectOutboundRequest,
  Status,
} from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import type { CoreContext } from "../core_context.ts";
import { connectHop } from "./chain_hop.ts";
import { Connections } from "./connections.ts";
import { DelayTests } from "./delay_tests.ts";
import { faultOf } from "./faults.ts";
import { poses, ruleGroups } from "./gallery.ts";
import { growingReport } from "./growing_report.ts";
import { keepsTop, loadedProxies } from "./keep_top.ts";
import { answers, makeProxy, Outbounds, type RunProxy } from "./outbounds.ts";
import type { ProfileProxy } from "./profile_proxies.ts";
import { recallProxies, rememberProxies } from "./proxy_memory.ts";
import { routeOf } from "./route_test.ts";
import { SelectionMemory } from "./selection_memory.ts";
import { serviceCount, serviceReport } from "./service_check.ts";
import { SpeedTests } from "./speed_tests.ts";
import { Traffic } from "./traffic.ts";

type Answer = MessageInitShape<typeof ResponseSchema>;
type SystemInfo = MessageInitShape<typeof SystemInfoSchema>;

/** Turns what a call shows into its stream of messages. */
export type ToStream = <T>(values: Observable<T>, call: HandlerContext) => AsyncIterable<T>;

/**
 * Refusals travel as ordinary answers with a code; `checkServices`, which returns a stream, throws
 * a `ConnectError` instead.
 */
const done: Answer = { code: ResponseCode.OK };
const failed = (message: string): Answer => ({ code: ResponseCode.FAILED, message });

/** What goes on inside the tunnel: its proxies and their tests, the traffic and its connections. */
export class Tunnel {
  readonly outbounds = new Outbounds();
  readonly #context: CoreContext;
  readonly #delayTests: DelayTests;
  readonly #speedTests: SpeedTests;
  readonly #selections: SelectionMemory;
  readonly #systemInfo = new BehaviorSubject<SystemInfo>({});
  #traffic = new Traffic();
  #connections = new Connections();
  #profile?: StartRequest;
  /** The proxy that carried the traffic in the last second. */
  #carrier?: OutboundInfo;
  /**
   * Starts out aborted, and is aborted again once a run has ended, so that work asked for between
   * runs is handed a signal that is already over.
   */
  #signal = AbortSignal.abort();

  constructor(context: CoreContext) {
    this.#context = context;
    this.#delayTests = new DelayTests(this.outbounds, context.scenarios);
    this.#speedTests = new SpeedTests(this.outbounds, context.scenarios);
    this.#selections = new SelectionMemory(context.directories.workingDir);
  }

  /** Takes over a profile; a change of it while the tunnel runs leaves the traffic alone. */
  load(profile: StartRequest, proxies: readonly ProfileProxy[]) {
    const { scenarios, settings, directories } = this.#context;
    // Must come before `recallProxies` reads the same folder: a reload then finds the newest
    // results of the list it is about to replace.
    this.#remember();
    const known = recallProxies(directories.workingDir);
    const gallery = scenarios.has("gallery");
    // Earlier results are matched by tag, so a renamed proxy starts without any. In the gallery
    // the poses repeat once there are more proxies than poses.
    const loaded = loadedProxies(proxies, settings.current).map((proxy, index) =>
      makeProxy(proxy, known.get(proxy.tag), gallery ? poses[index % poses.length] : undefined),
    );
    // Two forms of the goal are in use: `follow` gets the setting's own word, while the outbounds
    // know just two groups. "stable" and "gaming" both become "balance", yet a change from one to
    // the other is still a new goal for the selections.
    const goal = String(settings.current["default-proxy"] ?? "lowest");
    this.#keep(() => this.#selections.follow(goal));
    this.#profile = profile;
    this.outbounds.showHop(undefined); // the old options' hop ends here
    this.outbounds.load(loaded, {
      ruleGroups: gallery ? ruleGroups : [],
      goal: goal === "lowest" ? "lowest" : "balance",
      selected: this.#selections.recall(profile.path),
      picking: keepsTop(settings.current),
    });
  }

  /** Carries on until the signal ends it. */
  async run(signal: AbortSignal) {
    const { scenarios, settings } = this.#context;
    // Kept for the calls, whose tests should stop with this run.
    this.#signal = signal;
    // Not awaited, and neither is the hop: seconds must already pass while both are under way.
    void this.#delayTests.begin(settings.current, signal);
    void connectHop(this.outbounds, settings.current, scenarios, signal);
    while (!signal.aborted) {
      this.#passSecond();
      // An abort resolves this wait instead of rejecting it, so the loop ends by its own condition
      // and `run` returns normally. At speed 50 the second lasts 20 ms.
      await scenarios.wait(1000, signal);
    }
  }

  /** Forgets the run, but not what it found out about the proxies. */
  clear() {
    // Has to precede `load([])`, since an emptied list leaves nothing to save.
    this.#remember();
    this.#traffic = new Traffic();
    this.#connections = new Connections();
    this.#systemInfo.next({});
    this.outbounds.showHop(undefined);
    this.outbounds.load([]);
  }

  calls(stream: ToStream): Partial<ServiceImpl<typeof Core>> {
    const { scenarios, settings } = this.#context;
    const { outbounds } = this;
    // Each call gets its own throttle. `startWith` sends the present list at once; after that a
    // burst of changes gives one list at its start and one at its end, 250 ms apart at speed 1 and
    // 5 ms at speed 50. The list is built after the throttle, so it shows the state of that moment
    // and skipped changes cost nothing.
    const lists = (order: "stored" | "currentFirst") => {
      const changes = outbounds.changes.pipe(startWith(undefined));
      const pace = throttleTime(250 / scenarios.speed, undefined, { leading: true, trailing: true });
      return changes.pipe(
        pace,
        map(() => outbounds.list(order)),
      );
    };
    return {
      getSystemInfo: () => this.#systemInfo.value,
      getSystemInfoStream: (_, call) => stream(this.#systemInfo, call),
      mainOutboundsInfo: (_, call) => stream(lists("currentFirst"), call),
      outboundsInfo: (_, call) => stream(lists("stored"), call),
      selectOutbound: (request) => this.#select(request),
      // `tags` wins over `tag`, which counts only when the list is empty. The answer goes out once
      // the tests are started; their results arrive through the list streams.
      urlTest: ({ tag, tags }) =>
        this.#withProxies(tags.length > 0 ? tags : [tag], (proxies) => this.#delayTests.test(proxies, this.#signal)),
      uploadTest: ({ tag }) =>
        this.#withProxies([tag], (proxies) => this.#speedTests.add(proxies, "upload", this.#signal)),
      downloadTest: ({ tag }) =>
        this.#withProxies([tag], (proxies) => this.#speedTests.add(proxies, "download", this.#signal)),
      startDeepSearch: ({ tag }) => this.#withProxies([tag], (proxies) => proxies.map((proxy) => this.#search(proxy))),
      clearSpeedTests: () => this.#updateAll({ uploadSpeed: 0n, downloadSpeed: 0n }),
      clearUsedMarks: () => this.#updateAll({ lastUse: 0n }),
      connectionsListener: ({ intervalMs }, call) => {
        // Requests below 100 ms, zero included, are raised to 100 before the speed divides them: 0
        // becomes 100, which is 2 ms at speed 50.
        const interval = Math.max(intervalMs, 100) / scenarios.speed;
        // Reads the fields anew for each message, because `clear` swaps both objects and a
        // settings change swaps `settings.current` while the stream stays open.
        const list = () => this.#connections.list(this.#traffic, settings.current["find-process"] === true);
        return stream(timer(0, interval).pipe(map(list)), call);
      },
      closeConnection: ({ id, all }) => {
        // Closing all succeeds even when nothing is open; a single id that is not found is a
        // failure.
        if (all) this.#connections.closeAll();
        return all || this.#connections.close(id) ? done : failed("there is no such connection");
      },
      testRoute: async (request, { signal }) => {
        const route = routeOf(request, outbounds.chain);
        // A cancelled call ends the wait early, and the route is then returned without further
        // delay.
        if (route.domain?.startsWith("slow.")) await scenarios.wait(25_000, signal);
        return route;
      },
      checkServices: ({ tag }, call) => {
        const [proxy] = outbounds.resolve(tag);
        if (!proxy) throw new ConnectError("there is no such outbound", Code.NotFound);
        const report = (verdicts: number) => serviceReport(tag, proxy.info.ipinfo, verdicts);
        return stream(growingReport(scenarios, { steps: serviceCount, pace: 100 }, report), call);
      },
    };
  }

  async #select({ groupTag, outboundTag }: SelectOutboundRequest): Promise<Answer> {
    const { scenarios } = this.#context;
    if (scenarios.has("select-refused")) return failed("the selection was refused");
    // Waits without a signal, so the end of the run does not shorten it; the selection is applied
    // afterwards to whatever is loaded by then.
    if (scenarios.has("select-late")) await scenarios.wait(2000);
    const refusal = this.outbounds.select(groupTag, outboundTag);
    if (refusal) return failed(refusal);
    // Stored only after the outbounds accepted it, under the path of the profile, so that equal
    // tags in two profiles stay apart.
    this.#keep(() => this.#selections.remember(this.#profile?.path ?? "", { [groupTag]: outboundTag }));
    // It may have slept, and then has old results or none.
    const selected = this.outbounds.proxies.filter(({ info }) => info.tag === outboundTag);
    void this.#delayTests.test(selected, this.#signal);
    return done;
  }

  #withProxies(tags: readonly string[], action: (proxies: readonly RunProxy[]) => void): Answer {
    // One tag can stand for several proxies, as a group's does. Tags that resolve to nothing are
    // passed over as long as another one yields a proxy.
    const proxies = tags.flatMap((tag) => this.outbounds.resolve(tag));
    if (proxies.length === 0) return failed("there is no such outbound");
    action(proxies);
    return done;
  }

  #updateAll(change: Partial<OutboundInfo>): Answer {
    for (const { info } of this.outbounds.proxies) this.outbounds.update(info, change);
    // Saved at once, or the next `load` could bring the old values back from the folder.
    this.#remember();
    return done;
  }

  async #search(proxy: RunProxy) {
    // Held from the start, because a later run replaces the field and this search belongs to the
    // run it began in.
    const signal = this.#signal;
    this.outbounds.update(proxy.info, { deepSearchAvailable: false, status: Status.SEARCHING });
    await this.#context.scenarios.wait(5000, signal);
    // The wait also resolves on abort, and a search cut short must not pass a verdict.
    if (signal.aborted) return;
    // Judged after the wait, so a scenario switched during the search counts.
    const found = !faultOf(proxy, this.outbounds, this.#context.scenarios);
    this.outbounds.update(proxy.info, { status: found ? Status.READY : Status.FAILED });
    if (found) await this.#delayTests.test([proxy], signal);
  }

  #passSecond() {
    const { inUse, chain } = this.outbounds;
    const carrier = inUse && answers(inUse.info) ? inUse.info : undefined;
    // The order matters: the connections and the report below read the numbers that this step
    // sets. Without an answering proxy the rates drop to zero and the totals stay.
    this.#traffic.passSecond(carrier !== undefined);
    this.#connections.passSecond(this.#traffic, chain);
    if (carrier) {
      // The lists show these bytes with their next change.
      carrier.upload += this.#traffic.uplink;
      carrier.download += this.#traffic.downlink;
      // Marks the second in which a proxy takes over, not each one it carries. A second without a
      // carrier clears the field below, so the same proxy is marked anew when it returns.
      if (carrier !== this.#carrier) this.outbounds.update(carrier, { lastUse: BigInt(Date.now()) });
    }
    this.#carrier = carrier;
    this.#systemInfo.next({
      memory: BigInt(process.memoryUsage.rss()),
      goroutines: 40 + this.#connections.count,
      connectionsIn: this.#connections.count,
      connectionsOut: this.#connections.count,
      trafficAvailable: true,
      uplink: this.#traffic.uplink,
      downlink: this.#traffic.downlink,
      uplinkTotal: this.#traffic.uplinkTotal,
      downlinkTotal: this.#traffic.downlinkTotal,
      currentOutbound: inUse?.info.tagDisplay,
      currentProfile: this.#profile?.name,
    });
  }

  #remember() {
    const infos = this.outbounds.proxies.map(({ info }) => info);
    // After `clear` the list is empty, and the next `load` comes through here again; what was
    // saved before is then left alone.
    if (infos.length > 0) this.#keep(() => rememberProxies(this.#context.directories.workingDir, infos));
  }

  /** Writes what later runs should know; this one goes on without. */
  #keep(write: () => void) {
    try {
      write();
    } catch (error) {
      // Catches what `write` throws while it runs; a promise that rejects later would pass by.
      this.#context.log({
        type: "core",
        level: "warn",
        message: `what is known of the proxies could not be kept: ${error}`,
      });
    }
  }
}
