import { create } from "@bufbuild/protobuf";
import { of, throwError } from "rxjs";
import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { ConnectionListSchema } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { connectionsNotifierProvider } from "./connections_notifier.ts";
import { routeTestNotifierProvider } from "./route_test_notifier.ts";

const device = createDevice();
device.scenarios.speed = 20;
const its = new ConnectionForTest(device.connect());
beforeAll(() => its.load());
afterEach(() => void vi.useRealTimers());
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

test("the running core tells of its connections, closes them, and knows the way of others", async () => {
  await its.addProfile("A");
  const { app } = its;
  app.listen(connectionsNotifierProvider, () => {});
  app.listen(routeTestNotifierProvider, () => {});
  const connections = () => app.read(connectionsNotifierProvider).value?.connections;
  const notifier = app.read(connectionsNotifierProvider.notifier);
  const route = app.read(routeTestNotifierProvider.notifier);
  expect(app.read(connectionsNotifierProvider)).toMatchObject({ kind: "data", value: null });

  await its.tap();
  await expect.poll(() => connections()?.length).toBeGreaterThan(1);
  device.scenarios.speed = 1; // none ends by itself meanwhile
  const id = connections()?.at(-1)?.id;
  expect(await notifier.close(id)).toMatchObject({ ok: true });
  await expect.poll(() => connections()?.some((connection) => connection.id === id)).toBe(false);
  expect(await notifier.close(id)).toEqual({ ok: false, failure: "FAILED there is no such connection" });

  await route.test(" news.example.org ", " ");
  expect(route.state).toMatchObject({ kind: "data", value: { destination: "news.example.org:443" } });
  await route.test("  ", "com.example.mail");
  expect(route.state).toMatchObject({ kind: "data" });

  await its.tap();
  await expect.poll(connections).toBeUndefined();
});

test("what goes wrong with the stream is told until the core answers again", () => {
  vi.useFakeTimers();
  const list = create(ConnectionListSchema, { uploadTotal: 1n });
  const watchConnections = vi.fn(() => of(list)).mockReturnValueOnce(throwError(() => new Error("no reply")));
  const app = new ProviderContainer({
    overrides: [
      stub(serviceRunningProvider, () => true),
      stub(korvaneCoreServiceProvider, () => ({ watchConnections })),
    ],
  });
  app.listen(connectionsNotifierProvider, () => {});
  const state = () => app.read(connectionsNotifierProvider);
  expect(state()).toMatchObject({ kind: "error", error: new Error("no reply") });
  vi.advanceTimersByTime(2000);
  expect(state()).toMatchObject({ kind: "data", value: list });
});
