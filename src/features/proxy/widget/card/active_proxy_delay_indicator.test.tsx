import { create } from "@bufbuild/protobuf";
import { screen } from "@testing-library/react";
import { BehaviorSubject } from "rxjs";
import { expect, it, onTestFinished } from "vitest";
import { createDevice } from "../../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../../testing/start_for_test.ts";
import { stub } from "../../../../../testing/stub.ts";
import { OutboundGroupListSchema } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { Connected, type ConnectionStatus, Disconnecting } from "../../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../../connection/notifier/connection_notifier.ts";
import { mainOutboundsNotifierProvider } from "../../notifier/main_outbounds_notifier.ts";
import { ActiveProxyDelayIndicator } from "./active_proxy_delay_indicator.tsx";

/** Takes the delays of the proxy that was picked by hand, and of the fastest one. */
async function show(status: ConnectionStatus, picked: number, fastest: number) {
  const device = createDevice();
  onTestFinished(() => device.close());
  const groups = create(OutboundGroupListSchema, {
    items: [
      { tag: "select", selectable: true, items: [{ tag: "Berlin § 1", urlTestDelay: picked }] },
      { tag: "lowest", items: [{ tag: "Paris § 2", urlTestDelay: fastest }] },
    ],
  });
  const app = await startForTest(device.connect(), [
    stub(connectionNotifierProvider, () => new BehaviorSubject(status)),
    stub(mainOutboundsNotifierProvider, () => new BehaviorSubject(groups)),
  ]);
  await app.read(connectionNotifierProvider.future);
  renderForTest(app, <ActiveProxyDelayIndicator />);
}

it.each([
  [64_999, 80, "Delay: 64999ms", "64999 ms"],
  [0, 80, "Delay: testing…", ""],
  [65_000, 65_000, "Unavailable", "Unavailable"],
  [65_000, 80, "Switch to fastest", "Switch to fastest"],
])("with a delay of %i, and %i for the fastest proxy, the pill says '%s'", async (picked, fastest, name, text) => {
  await show(new Connected(), picked, fastest);
  expect((await screen.findByRole("button", { name })).textContent).toBe(text);
});

it("shows no delay of a tunnel that is stopping", async () => {
  await show(new Disconnecting(), 120, 80);
  expect(screen.queryByRole("button")).toBeNull();
});
