import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { screen, within } from "@testing-library/react";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import {
  OutboundGroupListSchema,
  type OutboundInfoSchema,
  Status,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ChainStatus } from "../../../singbox/model/chain_status.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { runningChainStatusProvider } from "../data/running_options.ts";
import { Connected, type ConnectionStatus, NoAvailableProxies } from "../model/connection_status.ts";
import { connectionNotifierProvider } from "../notifier/connection_notifier.ts";
import ConnectionHealthSheet from "./connection_health_sheet.tsx";

const device = createDevice();
afterAll(() => device.close());

type Outbound = MessageInitShape<typeof OutboundInfoSchema>;
const dead = 65_535;
const berlin: Outbound = { tag: "Berlin § 1", urlTestDelay: 80 };
const fastest: Outbound = { tag: "lowest", isGroup: true, urlTestDelay: 80 };
const spreading: Outbound = { tag: "balance", isGroup: true, urlTestDelay: 80 };
const connected = new Connected();

interface Case {
  status?: ConnectionStatus;
  chain?: ChainStatus;
  picked: Outbound;
  hop?: Outbound;
  summary: string;
  steps: string[];
}

test.each<[string, Case]>([
  [
    "all is well without a chain",
    {
      picked: fastest,
      summary: "Your traffic gets through",
      steps: ["Fastest serverBerlin  ·  80 ms", "Extra securityOff"],
    },
  ],
  [
    "the hop before the proxy still connects",
    {
      chain: "unblocker",
      picked: fastest,
      hop: { status: Status.CONNECTING },
      summary: "Unblocker is connecting…",
      steps: ["UnblockerConnecting…", "Fastest serverBerlin  ·  80 ms"],
    },
  ],
  [
    "the hop is up, but nothing comes through",
    {
      chain: "unblocker",
      picked: fastest,
      hop: { status: Status.READY, urlTestDelay: dead },
      summary: "Unblocker couldn’t connect",
      steps: ["UnblockerConnected, but it doesn’t answerChange", "Fastest serverBerlin  ·  80 ms"],
    },
  ],
  [
    "the user's pick is dead, and the hop behind it waits",
    {
      chain: "extraSecurity",
      picked: { tag: "Oslo § 2", urlTestDelay: dead },
      hop: { status: Status.READY, urlTestDelay: 90 },
      summary: "Selected proxy isn’t responding",
      steps: [
        "Fastest serverBerlin  ·  80 ms",
        "Selected proxyOslo  ·  Not respondingSwitch to fastest",
        "Extra securityWaits for the selected proxy to respond",
      ],
    },
  ],
  [
    "a group picks by a goal",
    { picked: spreading, summary: "Your traffic gets through", steps: ["AutoSpread", "Extra securityOff"] },
  ],
  [
    "no server answers",
    {
      status: new NoAvailableProxies(),
      picked: fastest,
      summary: "None of the servers respond",
      steps: ["Fastest serverBerlin  ·  80 ms", "Extra securityOff"],
    },
  ],
])("the sheet explains that %s", async (_, { status = connected, chain = "off", picked, hop, summary, steps }) => {
  const groups = [
    { tag: "select", selectable: true, items: [picked] },
    { tag: "lowest", items: [berlin] },
  ];
  const list = create(OutboundGroupListSchema, { items: groups, chainHop: hop });
  const app = await startForTest(device.connect(), [
    stub(connectionNotifierProvider, () => status),
    stub(mainOutboundsNotifierProvider, () => list),
    stub(runningChainStatusProvider, () => chain),
  ]);
  renderForTest(app, <ConnectionHealthSheet close={() => {}} />);
  expect(screen.getByRole("status")).toHaveTextContent(summary);
  expect(
    within(screen.getByRole("list"))
      .getAllByRole("listitem")
      .map(({ textContent }) => textContent),
  ).toEqual(steps);
  expect(screen.queryByText("Check for leaks") !== null).toBe(summary === "Your traffic gets through");
  app.dispose();
});
