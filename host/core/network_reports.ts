/*
 * Plays two progress reports from fixed tables and a step counter, without touching the network.
 * Each call hands `growingReport` a function that builds the whole message for a given number of
 * finished steps, and turns the result into a stream bound to the caller's signal. The builders
 * keep no state, so a message depends only on the step, the network or request chosen at the
 * start, and the scenarios.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { ServiceImpl } from "@connectrpc/connect";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import {
  type FilternetReportEventSchema,
  type FilternetReportRequest,
  NetworkCheckId,
  type NetworkCheckReportSchema,
  type NetworkCheckResultSchema,
  NetworkCheckStatus,
  NetworkSuggestion,
} from "../../src/korvanecore/generated/kcore/network_tests_pb.ts";
import type { CoreContext } from "./core_context.ts";
import { streamOf } from "./observable_stream.ts";
import { growingReport } from "./run/growing_report.ts";
import type { ScenarioName, Scenarios } from "./scenarios.ts";

/** The front core's reports on the network that the device is in. */
export function networkReportCalls({ scenarios }: CoreContext): Partial<ServiceImpl<typeof Core>> {
  return {
    networkCheck: (_, { signal }) => {
      // With several scenarios on, the first row of the table wins; with none, the network is
      // open.
      const network = networks.find(({ scenario }) => scenarios.has(scenario)) ?? openNetwork;
      const report = (done: number) => networkReport(network, done);
      return streamOf(growingReport(scenarios, { steps: checks.length, pace: 300 }, report), signal);
    },
    filternetReport: (request, { signal }) => streamOf(filternetEvents(scenarios, request), signal),
  };
}

interface Network {
  readonly scenario: ScenarioName;
  readonly suggestion: NetworkSuggestion;
  /** How many of the two targets of each check answer. */
  readonly answers: readonly number[];
}

interface Check {
  readonly id: NetworkCheckId;
  readonly targets: readonly string[];
}

/**
 * The order matters: `answers` of each network refers to these by position. A check added here
 * needs a number in every row, or its result would stay CHECKING even in the final report.
 */
const checks: readonly Check[] = [
  { id: NetworkCheckId.NETWORK_CHECK_HTTP, targets: ["http://check.example", "http://portal.example"] },
  { id: NetworkCheckId.NETWORK_CHECK_SYSTEM_DNS, targets: ["www.example.com", "www.example.net"] },
  { id: NetworkCheckId.NETWORK_CHECK_UDP_DNS, targets: ["192.0.2.53", "198.51.100.53"] },
  { id: NetworkCheckId.NETWORK_CHECK_TLS, targets: ["www.example.com", "www.example.org"] },
  { id: NetworkCheckId.NETWORK_CHECK_QUIC, targets: ["www.example.com", "www.example.org"] },
  { id: NetworkCheckId.NETWORK_CHECK_IPV6, targets: ["2001:db8::1", "2001:db8::2"] },
];

const openNetwork: Network = {
  scenario: "suggest-open",
  suggestion: NetworkSuggestion.OPEN,
  answers: [2, 2, 2, 2, 2, 0],
};

/**
 * The suggestion is stored and not worked out from the answers: the last two rows have the same
 * answers and differ only in what they suggest.
 */
const networks: readonly Network[] = [
  openNetwork,
  { scenario: "suggest-tls", suggestion: NetworkSuggestion.TLS, answers: [2, 2, 2, 1, 0, 0] },
  { scenario: "suggest-udp", suggestion: NetworkSuggestion.UDP, answers: [2, 2, 2, 0, 2, 0] },
  { scenario: "suggest-plain", suggestion: NetworkSuggestion.PLAIN, answers: [2, 1, 0, 0, 0, 0] },
  { scenario: "suggest-dns-tunnel", suggestion: NetworkSuggestion.DNS_TUNNEL, answers: [0, 2, 0, 0, 0, 0] },
  { scenario: "suggest-captive", suggestion: NetworkSuggestion.CAPTIVE, answers: [1, 2, 0, 0, 0, 0] },
  { scenario: "suggest-offline", suggestion: NetworkSuggestion.OFFLINE, answers: [0, 0, 0, 0, 0, 0] },
  { scenario: "suggest-unknown", suggestion: NetworkSuggestion.UNKNOWN, answers: [0, 0, 0, 0, 0, 0] },
];

function networkReport(network: Network, done: number): MessageInitShape<typeof NetworkCheckReportSchema> {
  // Finished checks come with their results, followed by the one that is running. With `done` at 2
  // there are three results, the third still CHECKING; at 6 the slice finds no seventh, so all are
  // finished.
  const results = checks
    .slice(0, done + 1)
    .map((check, index) => checkResult(check, index < done ? network.answers[index] : undefined));
  return done < checks.length ? { results } : { results, done: true, suggestion: network.suggestion };
}

/** One check's result, by how many of its targets answered; without a number it still runs. */
function checkResult({ id, targets }: Check, answers?: number): MessageInitShape<typeof NetworkCheckResultSchema> {
  const { CHECKING, OK, PARTIAL, FAILED } = NetworkCheckStatus;
  if (answers === undefined) {
    return { id, status: CHECKING, targets: targets.map((name) => ({ name, status: CHECKING })) };
  }
  // The count serves as the index: 0 is FAILED, 1 PARTIAL, 2 OK. The targets that answer are the
  // first ones, so with 1 the first takes 40 ms and the second times out after 3000; with 2 they
  // take 40 and 65 ms.
  return {
    id,
    status: [FAILED, PARTIAL, OK][answers],
    targets: targets.map((name, index) =>
      index < answers
        ? { name, status: OK, durationMs: BigInt(40 + 25 * index) }
        : { name, status: FAILED, durationMs: 3000n, detail: "timeout" },
    ),
  };
}

const stages = ["region", "probes", "speedtest", "analyze"];
/**
 * Four stages share these, five steps each, and every step adds 5 percent.
 */
const steps = 20;

function filternetEvents(scenarios: Scenarios, request: FilternetReportRequest) {
  // At step 7 this gives floor(7 / 20 * 4) = 1, so "probes", and 35 percent. Step 20 would give
  // index 4, past the end, hence the cap that keeps it at "analyze".
  const event = (done: number): MessageInitShape<typeof FilternetReportEventSchema> => ({
    stage: stages[Math.min(Math.floor((done / steps) * stages.length), stages.length - 1)],
    percent: (100 * Math.min(done, steps)) / steps,
    ...(done > steps && { done: true, html: scenarios.has("report-empty") ? undefined : filternetPage(request) }),
  });
  // The extra step comes after 100 percent is reached: step 20 reports 100 without `done`, and
  // step 21 repeats it with `done` and the page, unless the scenario leaves that out.
  return growingReport(scenarios, { steps: steps + 1, pace: 300 }, event);
}

/**
 * The request's texts go into markup, so the language is reduced to one of two values, and the
 * region loses everything but ASCII letters, digits and underscores: "i<r>" becomes "ir".
 */
const filternetPage = ({ lang, region }: FilternetReportRequest) =>
  new TextEncoder().encode(`<!doctype html>
<html lang="${lang === "fa" ? "fa" : "en"}">
<meta charset="utf-8">
<title>Filternet report</title>
<h1>Filternet report</h1>
<p>Region: ${region.replace(/\W/g, "")}</p>
<p>Made by the development host: nothing was measured.</p>
</html>
`);
