/*
 * Drives both cores through their clients and checks what the app gets to see: answers, streams,
 * and the service's statuses and alerts. Each test has new cores, and its events are gathered in
 * one list, so that the order of alerts among statuses is checked as well. Scenarios bring about
 * the refusals, crashes and cut streams. The front core answers only after setUp, while the
 * background core can be started without it.
 */
import { writeFileSync } from "node:fs";
import { createServer } from "node:net";
import { join } from "node:path";
import { Code } from "@connectrpc/connect";
import { afterEach, beforeEach, expect, test } from "vitest";
import { MessageType, RunState } from "../../src/korvanecore/generated/kcore/lifecycle_pb.ts";
import { createCores } from "../../testing/core_fixture.ts";
import { makeServerCertificate } from "./server_certificate.ts";

let cores: Awaited<ReturnType<typeof createCores>>;
/**
 * Statuses are strings here and alerts are objects. The status subject replays its value, so the
 * list begins with "stopped" before a test has done anything.
 */
let events: unknown[];

beforeEach(async () => {
  cores = await createCores();
  // Shortens the waits of the scenarios, such as the 3000 that precede a crash.
  cores.scenarios.speed = 100;
  events = [];
  cores.service.status.subscribe(({ status }) => events.push(status));
  cores.service.alerts.subscribe((alert) => events.push(alert));
});
afterEach(() => cores.close());

/**
 * Has the front core turn a profile's text into a configuration file and returns the path that a
 * start takes. It needs setUp to have run.
 */
async function takeIn(profile: string) {
  const [tempPath = "", configPath = ""] = ["given", "profile.json"].map((name) =>
    join(cores.directories.workingDir, name),
  );
  writeFileSync(tempPath, profile);
  await cores.front.parse({ tempPath, configPath });
  return configPath;
}

test("each core answers its own calls, and only the client that it was started for", async () => {
  await cores.setUp();
  expect(await cores.start()).toBe(true);
  // Sent after the background core has started, so it stays with the front core: options are
  // copied over only at a start.
  await cores.front.changeKorvaneSettings({ settingsJson: '{"log-level":"info"}' });
  expect(cores.service.settingsOf("front")).toEqual({ "log-level": "info" });
  expect(cores.service.settingsOf("background")).toEqual({});
  await expect(cores.front.getSystemInfo({})).rejects.toMatchObject({ code: Code.Unimplemented });
  await expect(cores.background.getLANIP({})).rejects.toMatchObject({ code: Code.Unimplemented });

  // A well-formed certificate, but not the one that the server was opened for. The greeting after
  // it shows that the proper client still gets through.
  const stranger = cores.clientsOf(cores.ports.front, await makeServerCertificate());
  await expect(stranger.hello.greet({})).rejects.toThrow();
  await cores.clientsOf(cores.ports.front).hello.greet({});
});

test("a profile is taken in, runs with the options sent before, and stops", async () => {
  await cores.setUp();
  await cores.front.changeKorvaneSettings({ settingsJson: '{"log-level":"info"}' });
  const configPath = await takeIn("trojan://secret@vpn.example:443#Home");
  await cores.start();
  expect(cores.service.settingsOf("background")).toEqual({ "log-level": "info" });
  expect(await cores.background.start({ path: configPath, name: "Home" })).toMatchObject({
    messageType: MessageType.EMPTY,
  });
  const states = [];
  for await (const { state } of cores.background.watchStatus({})) {
    states.push(state);
    // Not awaited, because the loop has to read on: the run completes the stream only after
    // STOPPED.
    if (state === RunState.STARTED) void cores.service.stop();
  }
  // Only the end is compared, since the states seen before it depend on when the watching began.
  expect(states.slice(-3)).toEqual([RunState.STARTED, RunState.STOPPING, RunState.STOPPED]);
  // Waits for the stop begun in the loop; finding no tunnel left, it adds no events of its own.
  await cores.service.stop();
  expect(events).toEqual(["stopped", "starting", "started", "stopping", "stopped"]);
  await expect(cores.background.watchStatus({})[Symbol.asyncIterator]().next()).rejects.toThrow();
});

test("an end that nobody asked for is announced before the service is stopped", async () => {
  cores.scenarios.turn("start-requestVPNPermission");
  expect(await cores.start()).toBe(false);
  cores.scenarios.turn("start-requestVPNPermission", false);
  // The splice also empties the list, so the next comparison starts from nothing.
  expect(events.splice(0)).toEqual(["stopped", "starting", { alert: "requestVPNPermission" }, "stopped"]);

  await cores.start();
  const missing = { path: join(cores.directories.workingDir, "missing.json") };
  expect(await cores.background.start(missing)).toMatchObject({ messageType: MessageType.EMPTY_CONFIGURATION });
  // Polled, because the alert and the end of the service follow only after the start has been
  // answered.
  await expect.poll(() => events).toEqual(["starting", "started", { alert: "emptyConfiguration" }, "stopped"]);
  expect(await cores.start()).toBe(true);
});

test("a core that dies takes the service along and is listed", async () => {
  await cores.setUp();
  const path = await takeIn("trojan://secret@vpn.example:443#Home");
  cores.scenarios.turn("crash");
  await cores.start();
  await cores.background.start({ path });
  const watch = async () => {
    for await (const _ of cores.background.watchStatus({}));
  };
  // A crash makes the stream fail, whereas a stop or a lost service completes it.
  await expect(watch()).rejects.toMatchObject({ code: Code.Unavailable });
  await expect.poll(() => events.slice(-2)).toEqual([{ alert: "serviceLost" }, "stopped"]);
  expect((await cores.front.listCrashReports({})).reports).toMatchObject([{ source: "crash_reports" }]);
});

test("a taken port is reported as such, and nothing else changes", async () => {
  const other = createServer().listen(cores.ports.background, "127.0.0.1");
  await expect(cores.start()).rejects.toMatchObject({ code: "port_in_use" });
  // The port is bound before "starting" is reported, so a failed start leaves just the first
  // status.
  expect(events).toEqual(["stopped"]);
  await new Promise((resolve) => other.close(resolve));
  expect(await cores.start()).toBe(true);
});

test("streams can be cut after their first message", async () => {
  cores.scenarios.turn("streams-cut");
  await cores.start();
  const messages = [];
  for await (const message of cores.background.watchStatus({})) messages.push(message);
  expect(messages).toHaveLength(1);
});

test("the app follows the lines of both cores at its level until the front core is closed", async () => {
  await cores.setUp();
  await cores.front.changeKorvaneSettings({
    settingsJson: '{"log-level":"trace","log-level-until":"2020-01-01T00:00:00Z","log-level-after":"info"}',
  });
  const lines = cores.front.watchLogs({})[Symbol.asyncIterator]();
  // Requested before the service writes its line and awaited only after the start, so the line
  // can't be missed.
  const first = lines.next();
  await cores.front.getLANIP({});
  await cores.front.changeKorvaneSettings({ settingsJson: '{"log-level":"info"}' });
  await cores.start();
  expect((await first).value).toMatchObject({ type: "service", level: "info" });
  await cores.front.close({});
  // Ends only if closing the front core also completes its log stream.
  while (!(await lines.next()).done);
  await expect(cores.front.getLANIP({})).rejects.toThrow();
});
