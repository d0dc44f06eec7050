import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { NoReport } from "../../../korvanecore/until_done.ts";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { type FilternetReportState, filternetReportNotifierProvider } from "./filternet_report_notifier.ts";

/** Stands in for the tunnel, which the user can bring up meanwhile. */
class Switch extends Notifier<boolean> {
  build = () => true;
  turn(isDisconnected: boolean) {
    this.state = isDisconnected;
  }
}
const disconnected = notifierProvider(() => new Switch());

let device: DevelopmentDevice;
let app: ProviderContainer;
let states: FilternetReportState[];
const report = () => app.read(filternetReportNotifierProvider.notifier);
const last = () => app.read(filternetReportNotifierProvider);

beforeEach(async () => {
  device = createDevice();
  device.scenarios.speed = 50;
  app = await startForTest(device.connect(), [stub(isDisconnectedProvider, (ref) => ref.watch(disconnected))]);
  await app.read(korvaneCoreServiceProvider).setup();
  states = [];
  app.listen(filternetReportNotifierProvider, (_, state) => states.push(state));
});
afterEach(() => device.close());

it("leaves the core's report as a file", async () => {
  await app.read(ConfigOptions.region.notifier).update("tr");
  report().start();
  report().start();
  await vi.waitFor(() => expect(last().kind).toBe("done"));
  expect(states.slice(0, 2)).toEqual([
    { kind: "running", percent: 0, stage: "" },
    { kind: "running", percent: 0, stage: "region" },
  ]);
  const { file } = last() as { file: string };
  expect(file).toMatch(/\/filternet-report-\d{8}-\d{6}\.html$/);
  expect(new TextDecoder().decode(await device.connect().files.read(file))).toContain("Region: global");
});

it("ends when the tunnel comes up, since it would measure that", async () => {
  device.scenarios.speed = 1;
  report().start();
  await vi.waitFor(() => expect(last()).toMatchObject({ stage: "region" }));
  app.read(disconnected.notifier).turn(false);
  expect(last()).toEqual({ kind: "idle" });
});

it.each(["checks-cut", "report-empty"])("fails when the core ends without a report: %s", async (scenario) => {
  device.scenarios.turn(scenario);
  report().start();
  await vi.waitFor(() => expect(last()).toEqual({ kind: "failed", error: expect.any(NoReport) }));
});
