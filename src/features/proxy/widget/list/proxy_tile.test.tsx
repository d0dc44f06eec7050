import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { fireEvent, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, onTestFinished, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../../testing/start_for_test.ts";
import type { ProviderContainer } from "../../../../core/state/container.ts";
import { AmbientClock } from "../../../../core/widget/motion/ambient_clock.ts";
import { allowAmbientMotion } from "../../../../core/widget/motion/ambient_motion.ts";
import { OutboundInfoSchema, Status } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { proxyPingStyleNotifierProvider } from "../../data/proxy_list_preferences.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";
import { ProxyTile } from "./proxy_tile.tsx";

type Outbound = MessageInitShape<typeof OutboundInfoSchema>;

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
});
afterEach(async () => {
  vi.restoreAllMocks();
  app.dispose();
  await device.close();
});

function show(outbound: Outbound, measures: "test" | "tell" = "test") {
  const proxy = create(OutboundInfoSchema, { tag: "A § 1", tagDisplay: "A", type: "Trojan", ...outbound } as Outbound);
  const onSelect = vi.fn();
  const tile = <ProxyTile isSelected={false} corners="4px" {...{ proxy, onSelect, measures }} />;
  return { row: renderForTest(app, tile).container, onSelect };
}

const delayButton = () => screen.getByRole("button", { name: "Test delay" });

it.each<[Outbound, string]>([
  [{ urlTestDelay: 120, sortDelay: 350 }, "120"],
  [{ sortDelay: 350 }, ""],
  [{ urlTestDelay: 65_000, sortDelay: 350 }, "Failed"],
  [{ status: Status.FAILED, urlTestDelay: 120 }, "Failed"],
  [{ status: Status.CONNECTING, urlTestDelay: 120 }, ""],
  [{ status: Status.RECONNECTING, urlTestDelay: 120 }, "120"],
  [{ status: Status.RECONNECTING, urlTestDelay: 65_535 }, ""],
  [{ resting: true }, "Asleep"],
  [{ resting: true, urlTestDelay: 120, sortDelay: 350 }, "120Asleep"],
  [{ resting: true, urlTestDelay: 70_000, sortDelay: 350 }, "350Asleep"],
  [{ resting: true, urlTestDelay: 70_000 }, "FailedAsleep"],
])("the delay of %o reads '%s'", (outbound, text) => {
  show(outbound);
  expect(delayButton().textContent).toBe(text);
});

it.each<[Outbound, string]>([
  [{ status: Status.CONNECTING }, "Trojan· Connecting"],
  [{ insecureReason: "no TLS" }, "InsecureTrojan"],
  [{ isGroup: true, type: "URLTest", groupSelectedTagDisplay: "Berlin" }, "URLTest (Berlin)"],
  [{ uploadSpeed: 1_250_000n, downloadSpeed: 2_500_000n }, "Upload10Download20Mbps"],
])("the row of %o reads '%s'", (outbound, text) => {
  expect(show(outbound).row).toHaveTextContent(text);
});

test("a reconnecting proxy has a warning on its flag", () => {
  show({ status: Status.RECONNECTING, ipinfo: { ip: "203.0.113.7", countryCode: "NL" } });
  expect(screen.getByRole("img", { name: "Reconnecting" })).toBeInTheDocument();
});

test("in the signal style the delay is no number", async () => {
  await app.read(proxyPingStyleNotifierProvider.notifier).update("signal");
  show({ urlTestDelay: 120 });
  expect(delayButton().textContent).toBe("");
  expect(delayButton()).toContainElement(screen.getByRole("img", { name: "120 ms" }));
});

it.each<[Outbound, boolean]>([
  [{ status: Status.CONNECTING }, true],
  [{ urlTestDelay: 65_000 }, false],
  [{ urlTestDelay: 120 }, false],
  [{ resting: true }, false],
])("the missing flag of %o shimmers: %s", (outbound, shimmers) => {
  allowAmbientMotion(true);
  onTestFinished(() => allowAmbientMotion(false));
  const loops = vi.spyOn(AmbientClock, "subscribe");
  show(outbound);
  expect(loops.mock.calls.length > 0).toBe(shimmers);
});

it.each([
  ["test", [["A § 1"]]],
  ["tell", []],
] as const)("in a row that is to %s, a tap on the speeds tests %j", (measures, tested) => {
  const uploadTest = vi.spyOn(app.read(proxiesOverviewNotifierProvider.notifier), "uploadTest").mockResolvedValue();
  show({ uploadSpeed: 1_250_000n }, measures);
  fireEvent.click(screen.getByText("Mbps"));
  expect(uploadTest.mock.calls).toEqual(tested);
});

test("a tap on the mark of a used proxy picks the proxy", () => {
  const { onSelect } = show({ lastUse: 1_700_000_000_000n });
  fireEvent.click(screen.getByRole("img", { name: /^Used before · .*2023/ }));
  expect(onSelect).toHaveBeenCalledExactlyOnceWith("A § 1");
});
