import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { render } from "@testing-library/react";
import { expect, test } from "vitest";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { ProviderScope } from "../../../core/state/react.tsx";
import { RouteTestResponseSchema } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { RouteTestResult } from "./route_test_result.tsx";

const app = new ProviderContainer({
  overrides: [stub(translationsProvider, () => english)],
});
const rule = { ruleIndex: 0, rule: "port=53", action: "route" };
const lookup = { addresses: ["192.0.2.1"], dnsServers: [{ tag: "remote § 1", type: "https" }] };

test.each<[string, MessageInitShape<typeof RouteTestResponseSchema>, string[]]>([
  ["a failed test", { ruleIndex: -1, error: "no such host" }, ["Could not test: no such host"]],
  [
    "a domain",
    { ...lookup, domain: "a.example", ruleIndex: -1, chain: ["select", "§hide§", "Berlin § 1"] },
    [
      "DNS answer192.0.2.1",
      "DNS rulesNo DNS rule matched: the default server",
      "DNS serversremote (https)",
      "Route ruleNo rule matched: the final outbound",
      "Goes throughselect → Berlin",
    ],
  ],
  [
    "an address",
    { ...lookup, ...rule, outbound: "Berlin § 1" },
    ["DNS serversremote (https)", "Route rule[0] port=53 => route", "Goes throughBerlin"],
  ],
  ["a blocked one", { ...rule, error: "rejected" }, ["Route rule[0] port=53 => route", "Blockedrejected"]],
  [
    "a question to a name server",
    { ...rule, action: "hijack-dns", error: "rejected" },
    ["Route rule[0] port=53 => hijack-dns", "Goes throughAnswered by the app's own DNS"],
  ],
])("the way of %s is explained", (_, answer, facts) => {
  const { container } = render(
    <ProviderScope container={app}>
      <RouteTestResult answer={create(RouteTestResponseSchema, answer)} />
    </ProviderScope>,
  );
  const blocks = [...(container.querySelector("[data-selectable]")?.children ?? container.children)];
  const note = english.pages.connections.routeTest.note;
  expect(blocks.map(({ textContent }) => textContent).filter((text) => text !== note)).toEqual(facts);
});
