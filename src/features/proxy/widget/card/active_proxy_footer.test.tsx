import { create } from "@bufbuild/protobuf";
import { act, screen } from "@testing-library/react";
import { BehaviorSubject } from "rxjs";
import { afterEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../../testing/start_for_test.ts";
import { stub } from "../../../../../testing/stub.ts";
import { OutboundGroupListSchema } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { Connected, type ConnectionStatus, Disconnecting } from "../../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../../connection/notifier/connection_notifier.ts";
import { mainOutboundsNotifierProvider } from "../../notifier/main_outbounds_notifier.ts";
import { ActiveProxyFooter } from "./active_proxy_footer.tsx";

const device = createDevice();
afterEach(async () => {
  vi.useRealTimers();
  await device.close();
});

test("the card bridges a gap in what the core tells, but not the end of the tunnel", async () => {
  const nothing = create(OutboundGroupListSchema);
  const berlin = create(OutboundGroupListSchema, { items: [{ tag: "select", items: [{ tag: "Berlin § 1" }] }] });
  const status = new BehaviorSubject<ConnectionStatus>(new Connected());
  const lists = new BehaviorSubject(berlin);
  const app = await startForTest(device.connect(), [
    stub(connectionNotifierProvider, () => status),
    stub(mainOutboundsNotifierProvider, () => lists),
  ]);
  renderForTest(app, <ActiveProxyFooter />);
  const isShown = () => screen.queryByText("Berlin") !== null;
  await screen.findByText("Berlin");

  vi.useFakeTimers();
  const pass = (milliseconds: number) => act(() => vi.advanceTimersByTime(milliseconds));
  act(() => lists.next(nothing));
  pass(1400);
  act(() => lists.next(berlin));
  pass(5000);
  expect(isShown()).toBe(true);
  act(() => lists.next(nothing));
  pass(1499);
  expect(isShown()).toBe(true);
  pass(1);
  expect(isShown()).toBe(false);

  act(() => lists.next(berlin));
  expect(isShown()).toBe(true);
  act(() => status.next(new Disconnecting()));
  expect(isShown()).toBe(false);
});
