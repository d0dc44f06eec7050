/*
 * Reads the streams of the network reports to their end and checks the order, progress and closing
 * message of each. Every test builds its own client with its own scenarios, so none affects
 * another.
 */
import { Code, createClient, createRouterTransport } from "@connectrpc/connect";
import { expect, test } from "vitest";
import { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import { NetworkSuggestion } from "../../src/korvanecore/generated/kcore/network_tests_pb.ts";
import { networkReportCalls } from "./network_reports.ts";
import { type ScenarioName, Scenarios } from "./scenarios.ts";

function frontCore(...names: ScenarioName[]) {
  const scenarios = new Scenarios();
  scenarios.speed = 1000;
  for (const name of names) scenarios.turn(name);
  const directories = { baseDir: "", workingDir: "", tempDir: "" };
  // Only `scenarios` is read by these calls; the rest just completes the context.
  const calls = networkReportCalls({
    directories,
    scenarios,
    settings: { current: {} },
    log: () => {},
  });
  // The router transport connects client and handlers in memory, without a server or a port.
  return createClient(
    Core,
    createRouterTransport((router) => router.service(Core, calls)),
  );
}

async function all<T>(stream: AsyncIterable<T>) {
  const messages: T[] = [];
  for await (const message of stream) messages.push(message);
  return messages;
}

test("the network check reports one check more each time and ends with a suggestion", async () => {
  const reports = await all(frontCore("suggest-captive").networkCheck({}));
  // Six checks make seven reports: the first six each show one more check, the last of them still
  // running, and the seventh shows all six finished.
  expect(reports.map(({ results }) => results.length)).toEqual([1, 2, 3, 4, 5, 6, 6]);
  expect(reports.filter(({ done }) => done)).toEqual([reports.at(-1)]);
  expect(reports.at(-1)?.suggestion).toBe(NetworkSuggestion.CAPTIVE);
});

test("the filternet report passes its four stages and brings a page", async () => {
  const events = await all(frontCore().filternetReport({ lang: "fa", region: "ir" }));
  // A Set keeps the order of first appearance, so this also checks the order of the stages.
  expect([...new Set(events.map(({ stage }) => stage))]).toEqual(["region", "probes", "speedtest", "analyze"]);
  expect(events.map(({ percent }) => percent)).toEqual(events.map(({ percent }) => percent).toSorted((a, b) => a - b));
  expect(events.at(-1)).toMatchObject({ percent: 100, done: true });
  expect(new TextDecoder().decode(events.at(-1)?.html)).toContain('<html lang="fa">');
});

test("checks fail before their first report or break off, when asked to", async () => {
  await expect(all(frontCore("checks-fail").networkCheck({}))).rejects.toMatchObject({ code: Code.Internal });
  const reports = await all(frontCore("checks-cut").networkCheck({}));
  // The stream ends here without an error; only the missing `done` tells that the report is
  // incomplete.
  expect(reports.map(({ done }) => done)).toEqual([false, false]);
});
