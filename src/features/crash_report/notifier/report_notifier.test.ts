import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { diagnosticsSenderProvider } from "../data/diagnostics_sender.ts";
import { diagnosticsExporterProvider } from "./diagnostics_exporter.ts";
import { reportDraftProvider } from "./report_draft_notifier.ts";
import { reportProvider } from "./report_notifier.ts";

const device = createDevice();
let app: ProviderContainer;
beforeAll(async () => {
  app = await startForTest(device.connect());
  vi.spyOn(app.read(diagnosticsExporterProvider), "export").mockResolvedValue({ path: "/a.zip", encrypted: true });
  vi.spyOn(app.read(diagnosticsSenderProvider), "send").mockResolvedValue(true);
});
afterAll(async () => {
  app.dispose();
  await device.close();
});

function openReport() {
  const close = app.listen(reportProvider("problem"), () => {});
  return { report: app.read(reportProvider("problem").notifier), close };
}

test("what ends after Back neither stops detailed logging nor deletes what was typed since", async () => {
  await app.read(traceSessionProvider.notifier).start();
  const first = openReport();
  const packing = first.report.prepare();
  first.report.write();
  await packing;
  first.close();
  await new Promise((resolve) => setTimeout(resolve)); // it is disposed of later

  const second = openReport();
  await second.report.prepare();
  expect(app.read(traceSessionProvider)).not.toBeNull();
  const upload = second.report.upload();
  second.report.write();
  await app.read(reportDraftProvider.notifier).update("It also stops at night");
  await upload;
  second.close();
  await vi.waitFor(() => expect(app.read(traceSessionProvider)).toBeNull());
  expect(app.read(reportDraftProvider)).toBe("It also stops at night");
});
