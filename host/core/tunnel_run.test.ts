/*
 * Drives a complete `TunnelRun` through a Connect client and checks what its calls and streams
 * report. `startService` writes a profile, speeds up the core's time and hands out the client
 * along with the parts a test may want to touch. Tests then wait with `firstOf` or `mainGroup`
 * until a stream shows the state they need, rather than sleeping for a fixed time. Runs and
 * folders are collected in two shared arrays, which are emptied after each test.
 */
import { once } from "node:events";
import { copyFileSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { type AddressInfo, connect, createServer } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type CallOptions, type Client, Code, createClient, createRouterTransport } from "@connectrpc/connect";
import { afterEach, expect, test, vi } from "vitest";
import { ResponseCode } from "../../src/korvanecore/generated/kcommon/common_pb.ts";
import type { Connection } from "../../src/korvanecore/generated/kcore/connections_pb.ts";
import { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import { MessageType, RunState } from "../../src/korvanecore/generated/kcore/lifecycle_pb.ts";
import {
  type OutboundGroup,
  type OutboundGroupList,
  Status,
} from "../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import { ServiceStatus } from "../../src/korvanecore/generated/kcore/service_check_pb.ts";
import type { CoreAlert } from "../../src/singbox/model/core_status.ts";
import { freePort } from "../../testing/free_port.ts";
import type { CoreContext, RunEnded } from "./core_context.ts";
import { TextLock } from "./locked_text.ts";
import { type ScenarioName, Scenarios } from "./scenarios.ts";
import { TunnelRun } from "./tunnel_run.ts";

const { STARTING, WAITING, NO_AVAILABLE_PROXIES, STARTED, HOT_RELOADING, STOPPING, STOPPED } = RunState;

/**
 * Shared by the services and the test that locks a profile, so that the core can open what the
 * test has locked.
 */
const lock = new TextLock("app key");
const folders: string[] = [];
const runs: TunnelRun[] = [];
afterEach(async () => {
  // Runs stop before their folders go, since a run still writes to its folder. `splice(0)` empties
  // the array as it hands out the items, so nothing is stopped or removed again after the next
  // test.
  await Promise.all(runs.splice(0).map((run) => run.stop()));
  for (const folder of folders.splice(0)) rmSync(folder, { recursive: true });
});

interface Options {
  readonly scenarios?: readonly ScenarioName[];
  readonly settings?: Record<string, unknown>;
  readonly proxies?: number;
  /** Where an earlier service has run. */
  readonly folder?: string;
}

/** A background core whose seconds last a few milliseconds, with a profile to start. */
function startService(options: Options = {}) {
  const folder = options.folder ?? mkdtempSync(join(tmpdir(), "core-"));
  // A folder passed in was already noted by the service that made it, and is removed once, after
  // the whole test.
  if (!options.folder) folders.push(folder);
  const path = join(folder, "profile.json");
  // Index 0 gives the vless proxy "Server 1 § 0" and index 1 the trojan proxy "Server 2 § 1";
  // tests name proxies by these tags.
  const outbounds = Array.from({ length: options.proxies ?? 3 }, (_, index) => ({
    type: index % 2 ? "trojan" : "vless",
    tag: `Server ${index + 1} § ${index}`,
  }));
  // The direct outbound is there to be left out: three proxies in the options must show as three,
  // not four.
  writeFileSync(path, JSON.stringify({ outbounds: [{ type: "direct", tag: "no proxy" }, ...outbounds] }));

  const scenarios = new Scenarios();
  // A second of the core lasts 20 ms, and a wait of 5000 ms takes 100.
  scenarios.speed = 50;
  for (const name of options.scenarios ?? []) scenarios.turn(name);
  const ended = vi.fn<RunEnded>();
  const context: CoreContext = {
    directories: { baseDir: folder, workingDir: folder, tempDir: folder },
    settings: { current: options.settings ?? {} },
    scenarios,
    log: () => {},
  };
  const run = new TunnelRun(context, ended, lock);
  runs.push(run);
  // The router transport calls the handlers within the process, so the calls themselves need no
  // port.
  const core = createClient(
    Core,
    createRouterTransport((router) => router.service(Core, run.calls)),
  );
  return { core, run, ended, scenarios, folder, profile: { path, name: "Profile" } };
}

/** The stream's first message that passes the test; then the call is cancelled. */
async function firstOf<T>(call: (options: CallOptions) => AsyncIterable<T>, test: (message: T) => boolean) {
  const leaving = new AbortController();
  for await (const message of call({ signal: leaving.signal })) {
    if (!test(message)) continue;
    // Ends the call on the core's side too; an open stream would otherwise go on being fed after
    // the test has what it needs.
    leaving.abort();
    return message;
  }
  // A state that never came has to fail the test here, not reach it as `undefined`. A stream that
  // stays open without a match runs into the test's time limit instead.
  throw new Error("the stream ended before");
}

/** The main group once it looks as asked. */
async function mainGroup({ core }: { core: Client<typeof Core> }, test: (group: OutboundGroup) => boolean) {
  // The main group is the first item. The list can be empty, as it is before a profile is loaded,
  // and that counts as not there yet.
  const isThere = ({ items: [main] }: OutboundGroupList) => main !== undefined && test(main);
  const { items } = await firstOf((options) => core.outboundsInfo({}, options), isThere);
  return items[0] as OutboundGroup;
}

/**
 * The main group also holds groups, such as "lowest" and "balance", which would spoil counts of
 * servers.
 */
const proxiesOf = ({ items }: OutboundGroup) => items.filter(({ isGroup }) => !isGroup);

/**
 * Resolves only when the stream ends, so tests start it without awaiting it while the run goes on.
 * A stream that is cut rejects instead.
 */
async function all<T>(stream: AsyncIterable<T>) {
  const messages: T[] = [];
  for await (const message of stream) messages.push(message);
  return messages;
}

/**
 * Zero stands for no result yet. A proxy that failed its test has 65,535 and counts as tested, so
 * this also comes true while nothing answers.
 */
const tested = (group: OutboundGroup) => group.items.every(({ urlTestDelay }) => urlTestDelay !== 0);

test("a run goes through each state once, and its streams end with it", async () => {
  const service = startService();
  const { core, run, profile } = service;
  // Opened before the start, or the first states could be missed.
  const reports = all(core.watchStatus({}));
  const lists = all(core.mainOutboundsInfo({}));
  expect(await core.start(profile)).toMatchObject({ state: RunState.STARTING, messageType: MessageType.EMPTY });
  await mainGroup(service, tested);
  // A second start is turned down without disturbing the run, which stays started.
  expect(await core.start(profile)).toMatchObject({ state: STARTED, messageType: MessageType.ALREADY_STARTED });
  expect(await core.hotReload(profile)).toMatchObject({ state: HOT_RELOADING, messageType: MessageType.EMPTY });
  await mainGroup(service, tested);
  await run.stop();
  const states = (await reports).map(({ state }) => state);
  // WAITING and STARTED appear twice because the reload tests the proxies anew; the refused second
  // start adds no state.
  expect(states).toEqual([STARTING, WAITING, STARTED, HOT_RELOADING, WAITING, STARTED, STOPPING, STOPPED]);
  // No exact number, since changes close together are merged into one list.
  expect((await lists).length).toBeGreaterThan(1);
});

test("a refused start says why, first in its answer and then as the service's alert", async () => {
  // Names with a space are no scenarios, and `turn` would throw on them; the loop sets up these
  // situations by itself.
  const cases: [ScenarioName | "no file" | "no proxies" | "port taken", MessageType, CoreAlert, string][] = [
    ["start-createService", MessageType.CREATE_SERVICE, "createService", ""],
    ["start-alreadyStarted", MessageType.ALREADY_STARTED, "alreadyStarted", ""],
    ["start-tun-denied", MessageType.START_FAILED, "startFailed", "Access is denied."],
    ["no file", MessageType.EMPTY_CONFIGURATION, "emptyConfiguration", ""],
    ["no proxies", MessageType.EMPTY_CONFIGURATION, "emptyConfiguration", ""],
    ["port taken", MessageType.START_FAILED, "startFailed", "EADDRINUSE"],
  ];
  // Port 0 lets the system choose a free one. The server keeps it until the loop is over, so the
  // core cannot bind it.
  const taken = createServer().listen(0, "127.0.0.1");
  await once(taken, "listening");
  for (const [reason, messageType, alert, message] of cases) {
    const { port } = taken.address() as AddressInfo;
    const { core, ended, profile, scenarios } = startService({
      settings: reason === "port taken" ? { "app-proxy-port": port } : {},
    });
    if (reason === "no file") rmSync(profile.path);
    else if (reason === "no proxies") writeFileSync(profile.path, '{"outbounds":[]}');
    else if (reason !== "port taken") scenarios.turn(reason);
    const reports = all(core.watchStatus({}));
    const answer = await core.start(profile);
    // An empty text is contained in any string, so cases with "" leave the wording open.
    expect(answer, reason).toMatchObject({ state: STOPPED, messageType, message: expect.stringContaining(message) });
    expect((await reports).at(-1), reason).toEqual(answer);
    // An empty message reaches the service as `undefined`, hence the conversion. `ended` is new
    // for each case, so one call means one per start.
    expect(ended, reason).toHaveBeenCalledExactlyOnceWith(alert, answer.message || undefined);
  }
  taken.close();
});

test("a profile that is locked for this app runs", async () => {
  const service = startService();
  const { path } = service.profile;
  // The file is locked before the start, which reads it, and three proxies in the list show that
  // its content came through.
  writeFileSync(path, lock.lock(readFileSync(path, "utf8"), "full", "password"));
  await service.core.start(service.profile);
  expect(proxiesOf(await mainGroup(service, tested))).toHaveLength(3);
});

test("a core that dies cuts its streams, leaves its traces and takes the service along", async () => {
  const { core, ended, folder, profile } = startService({ scenarios: ["crash"] });
  await core.start(profile);
  // A crash must look different from a normal stop: the stream fails with a code where it would
  // otherwise just end.
  await expect(all(core.watchStatus({}))).rejects.toMatchObject({ code: Code.Unavailable });
  // Polled, because the streams may break before the service is told.
  await expect.poll(() => ended).toHaveBeenCalledExactlyOnceWith("serviceLost");
  const [time = ""] = readdirSync(join(folder, "crash_reports"));
  expect(readFileSync(join(folder, "crash_reports", time, "go.log"), "utf8")).toMatch(/^panic: /);
});

test("of a large profile the fastest stay awake, the pinned and whoever is selected", async () => {
  const pinned = "Server 60 § 59";
  const service = startService({ proxies: 60, settings: { "keep-top": 5, "keep-top-pinned": [pinned] } });
  const { core, profile } = service;
  await core.start(profile);
  // Waits for the picking to begin before waiting for its end; the second condition alone would
  // also fit a list from before it began.
  await mainGroup(service, ({ keepTopPicking }) => keepTopPicking);
  const picked = proxiesOf(await mainGroup(service, ({ keepTopPicking }) => !keepTopPicking));
  const awake = picked.filter(({ resting }) => !resting);
  // `toSorted` copies, so `picked` keeps its own order for the search below.
  const fastest = picked.toSorted((a, b) => a.urlTestDelay - b.urlTestDelay).slice(0, 5);
  // Compared as sets because the pinned server may itself be among the five fastest: six awake or
  // five, both are right.
  expect(new Set(awake.map(({ tag }) => tag))).toEqual(new Set([...fastest.map(({ tag }) => tag), pinned]));

  // Chooses a resting server on purpose, since selecting it has to wake it.
  const outboundTag = picked.find(({ resting }) => resting)?.tag ?? "";
  expect(await core.selectOutbound({ groupTag: "select", outboundTag })).toMatchObject({ code: ResponseCode.OK });
  const group = await mainGroup(service, ({ selected }) => selected === outboundTag);
  expect(group.items.find(({ isSelected }) => isSelected)).toMatchObject({ tag: outboundTag, resting: false });
  // One request names an outbound that does not exist, the other a group in which nothing can be
  // selected by hand.
  for (const request of [
    { groupTag: "select", outboundTag: "nobody" },
    { groupTag: "lowest", outboundTag },
  ]) {
    expect((await core.selectOutbound(request)).code).toBe(ResponseCode.FAILED);
  }
});

test("once the network is back, a single test finds the proxies that work", async () => {
  const service = startService({ proxies: 60, settings: { "keep-top": 5 }, scenarios: ["no-answer"] });
  const { core, profile, scenarios } = service;
  await core.start(profile);
  const offline = await mainGroup(service, ({ keepTopPicking }) => !keepTopPicking);
  // With every test failing there is no fastest, yet five still stay awake.
  expect(proxiesOf(offline).filter(({ resting }) => !resting)).toHaveLength(5);
  // Switched on before the other goes off, so that there is no state in between in which all
  // proxies answer.
  scenarios.turn("few-answer");
  scenarios.turn("no-answer", false);
  await core.urlTest({ tag: "" });
  // The one test call has to set off a new picking; without this wait the old list, also done
  // picking, would match the next line.
  await mainGroup(service, ({ keepTopPicking }) => keepTopPicking);
  const online = proxiesOf(await mainGroup(service, ({ keepTopPicking }) => !keepTopPicking));
  const awake = online.filter(({ resting }) => !resting);
  expect(awake).toHaveLength(5);
  // Failed tests stand at 65,535, so a lower delay means that the proxy did answer.
  expect(awake.every(({ urlTestDelay }) => urlTestDelay < 65_000)).toBe(true);
});

test("each profile keeps what was selected in it, over reloads and restarts of the device", async () => {
  const settings = { "default-proxy": "stable" };
  const first = startService({ settings });
  const other = { path: join(first.folder, "other.json"), name: "Other" };
  // A copy has the same tags, so only the path can tell the two selections apart.
  copyFileSync(first.profile.path, other.path);
  const selected = async (service: typeof first) => (await mainGroup(service, tested)).selected;
  const select = (outboundTag: string) => first.core.selectOutbound({ groupTag: "select", outboundTag });
  await first.core.start(first.profile);
  await select("Server 2 § 1");
  await first.core.hotReload(other);
  // Nothing was selected in this profile yet, so the goal decides, and "stable" is served by the
  // "balance" group.
  expect(await selected(first)).toBe("balance");
  await select("lowest");
  await first.core.hotReload(first.profile);
  expect(await selected(first)).toBe("Server 2 § 1");
  await first.run.stop();

  // A new service on the old folder knows just what was written there, as after a restart of the
  // device.
  const second = startService({ folder: first.folder, settings });
  await second.core.start(second.profile);
  expect(await selected(second)).toBe("Server 2 § 1");
  await second.core.restart(other);
  expect(await selected(second)).toBe("lowest");
  await second.run.stop();

  // The server is gone, and a new goal picks in place of each group that was selected before.
  const changed = startService({ folder: first.folder, proxies: 1, settings: { "default-proxy": "gaming" } });
  await changed.core.start(changed.profile);
  expect(await selected(changed)).toBe("balance");
  // This profile still lists all three servers, so here the new goal alone explains why "lowest"
  // no longer holds.
  await changed.core.restart(other);
  expect(await selected(changed)).toBe("balance");
});

test("a restart counts, ports included, although another one is still under way for a page that is gone", async () => {
  const port = await freePort();
  const { core, profile } = startService({ settings: { "app-proxy-port": port } });
  await core.start(profile);
  const leaving = new AbortController();
  // Neither restart is awaited before the next line, so the second is asked for while the first is
  // still under way.
  const abandoned = core.restart(profile, { signal: leaving.signal });
  const later = core.restart({ ...profile, name: "Later" });
  leaving.abort();
  await expect(abandoned).rejects.toThrow();
  await later;
  await firstOf(
    (options) => core.watchStatus({}, options),
    ({ state }) => state === STARTED,
  );
  // The name tells which restart won: the abandoned one would have left "Profile".
  expect((await core.getSystemInfo({})).currentProfile).toBe("Later");
  // A connection shows that the last run listens on the port which the runs before it had to give
  // up.
  await once(connect(port, "127.0.0.1"), "connect");
});

test("while nothing answers a deep search is on offer, and one that finds a way starts the tunnel", async () => {
  const service = startService({ scenarios: ["no-answer"] });
  const { core, profile, scenarios } = service;
  await core.start(profile);
  await firstOf(
    (options) => core.watchStatus({}, options),
    ({ state }) => state === NO_AVAILABLE_PROXIES,
  );
  const [first] = proxiesOf(await mainGroup(service, tested));
  expect(first).toMatchObject({ deepSearchAvailable: true, urlTestDelay: 65_535 });
  // Must be off before the search ends, as the search looks for faults only after its wait.
  scenarios.turn("no-answer", false);
  await core.startDeepSearch({ tag: first?.tag });
  // The search takes 100 ms at this speed and lists come 5 ms apart, so the state in between can
  // be seen.
  await mainGroup(service, (group) => proxiesOf(group)[0]?.status === Status.SEARCHING);
  await firstOf(
    (options) => core.watchStatus({}, options),
    ({ state }) => state === STARTED,
  );
});

test("speed tests run one after another, and their results outlive a restart", async () => {
  const service = startService({ proxies: 2 });
  const { core, profile } = service;
  await core.start(profile);
  await mainGroup(service, tested);
  // The group's tag stands for both proxies, which puts two tests in the queue with one call.
  await core.uploadTest({ tag: "select" });
  const [one, two] = proxiesOf(
    await mainGroup(service, (group) => proxiesOf(group).some((item) => item.uploadTesting)),
  );
  expect(one).toMatchObject({ uploadTesting: true, uploadQueued: false });
  expect(two).toMatchObject({ uploadTesting: false, uploadQueued: true });
  const measured = (group: OutboundGroup) => proxiesOf(group).every(({ uploadSpeed }) => uploadSpeed > 0n);
  // Results of the present run are not marked as cached; the same check after the restart expects
  // the opposite.
  expect(proxiesOf(await mainGroup(service, measured))[1]).toMatchObject({ uploadSpeedCached: false });

  // Read by hand: the first message makes sure that the stream belongs to the run before the
  // restart, and draining it later shows that the restart ends it.
  const lists = core.outboundsInfo({})[Symbol.asyncIterator]();
  await lists.next();
  await core.restart(profile);
  while (!(await lists.next()).done); // the restart ends it
  expect(proxiesOf(await mainGroup(service, measured))[1]).toMatchObject({ uploadSpeedCached: true });
});

test("the gallery shows a proxy in every state, and both kinds of rule groups", async () => {
  const service = startService({ scenarios: ["gallery"], proxies: 10 });
  await service.core.start(service.profile);
  const { items } = await firstOf(
    (options) => service.core.outboundsInfo({}, options),
    (list) => list.items.length > 0,
  );
  // Skips the two groups after the main one; what remains are the rule groups.
  const [main, , , ...rules] = items;
  expect(new Set(main?.items.map(({ status }) => status))).toEqual(new Set(Object.values(Status)));
  // Comparing with exactly two values also checks that there are no more groups: first a
  // selectable one, then one that is not.
  expect(rules.map(({ tag, selectable }) => tag.includes("§rule-") && selectable)).toEqual([true, false]);
});

test("a new delay test shows by a new delay and a later second", async () => {
  const service = startService();
  await service.core.start(service.profile);
  const [before] = proxiesOf(await mainGroup(service, tested));
  await service.core.urlTest({ tags: [before?.tag ?? ""] });
  // Waits for a different delay, so a test that measured the same value again would never get past
  // this.
  const changed = (group: OutboundGroup) => proxiesOf(group)[0]?.urlTestDelay !== before?.urlTestDelay;
  const [after] = proxiesOf(await mainGroup(service, changed));
  // The seconds must differ although only milliseconds have passed here. A missing time turns into
  // NaN, which fails the comparison.
  expect(Number(after?.urlTestTime?.seconds) - Number(before?.urlTestTime?.seconds)).toBeGreaterThanOrEqual(1);
});

test("connections come and go, and can be closed", async () => {
  const { core, profile } = startService();
  await core.start(profile);
  const list = async (test: (connections: readonly Connection[]) => boolean) =>
    (
      await firstOf(
        (options) => core.connectionsListener({}, options),
        (list) => test(list.connections),
      )
    ).connections;
  // Connections open over time, so the list is awaited until it holds ten; the exact counts below
  // apply to that moment.
  const open = await list(({ length }) => length === 10);
  expect(open.filter(({ network }) => network === "udp")).toHaveLength(1);
  expect(open.filter(({ host }) => host === "")).toHaveLength(1);
  expect(open.filter(({ rule }) => rule === "")).toHaveLength(1);
  const { id } = open.at(-1) as Connection;
  expect((await core.closeConnection({ id })).code).toBe(ResponseCode.OK);
  // The listener reports at intervals and may still show the closed connection, so the test waits
  // until it is gone before closing it again.
  await list((connections) => connections.every((connection) => connection.id !== id));
  expect((await core.closeConnection({ id })).code).toBe(ResponseCode.FAILED);
});

// `toMatchObject` compares only the fields named in a row. The rows also fix the port: 443 for a
// bare name or address, 80 for an http link, with brackets around an IPv6 address. A `ruleIndex`
// of -1 goes with targets that no rule caught.
test.each([
  ["www.example.com", { domain: "www.example.com", destination: "www.example.com:443", ruleIndex: -1, error: "" }],
  ["http://192.0.2.7/page", { domain: "", destination: "192.0.2.7:80", addresses: [], dnsRules: [] }],
  ["2001:db8::7", { domain: "", destination: "[2001:db8::7]:443", addresses: [] }],
  ["blocked.example.com", { ruleIndex: 2, error: "rejected by a rule" }],
  ["dns.example.com", { action: "hijack-dns" }],
  ["fail.example.com", { ruleIndex: -1, destination: "", outbound: "", error: "no such host" }],
  ["not a name", { ruleIndex: -1, outbound: "", error: "the target is no domain, address or link" }],
])("the route of %s", async (target, route) => {
  // The service is never started: a route can be asked for without a running tunnel.
  expect(await startService().core.testRoute({ target })).toMatchObject(route);
});

test("a service check grows by one verdict at a time", async () => {
  const service = startService();
  await service.core.start(service.profile);
  await mainGroup(service, tested);
  // Can be awaited directly, since this stream ends by itself with the last verdict.
  const reports = await all(service.core.checkServices({}));
  const checked = reports.map(
    ({ results }) => results.filter(({ status }) => status !== ServiceStatus.CHECKING).length,
  );
  // From 0 to 20 verdicts makes 21 reports, the first of which has none.
  expect(checked).toEqual(Array.from({ length: 21 }, (_, index) => index));
  // `indexOf` finds the first report that calls itself done, so an earlier one claiming it would
  // fail.
  expect(reports.map(({ done }) => done).indexOf(true)).toBe(20);
  expect(reports.at(-1)?.address?.ip).toMatch(/^203\.0\.113\./);
});
