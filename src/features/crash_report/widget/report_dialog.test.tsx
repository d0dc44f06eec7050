import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { buffer } from "node:stream/consumers";
import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { DiagnosticsSender, diagnosticsSenderProvider } from "../data/diagnostics_sender.ts";
import { diagnosticsExporterProvider } from "../notifier/diagnostics_exporter.ts";
import { reportDraftProvider } from "../notifier/report_draft_notifier.ts";

/** Where the maker takes uploads; it answers with these in turn. */
const answers = [503, 201];
const uploads: Buffer[] = [];
const maker = createServer(async (request, response) => {
  uploads.push(await buffer(request));
  response.writeHead(answers.shift() ?? 500).end();
}).listen(0, "127.0.0.1");
await once(maker, "listening");
const endpoint = `http://127.0.0.1:${(maker.address() as AddressInfo).port}`;
afterAll(() => void maker.close());

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  const platform = device.connect();
  const sender = new DiagnosticsSender(platform, endpoint);
  app = await startForTest(platform, [stub(diagnosticsSenderProvider, () => sender)]);
  await app.read(korvaneCoreServiceProvider).setup();
  renderForTest(app);
});
afterEach(async () => {
  vi.restoreAllMocks();
  await device.close();
});

const button = (name: string) => screen.findByRole("button", { name });
const tap = async (name: string) => {
  await waitFor(() => {
    for (const leaving of document.querySelectorAll("[inert]")) fireEvent.animationEnd(leaving); // nothing moves here
    expect(screen.getByRole("button", { name })).toBeEnabled();
  });
  fireEvent.click(screen.getByRole("button", { name }));
};
const tell = async (text: string) => fireEvent.change(await screen.findByRole("textbox"), { target: { value: text } });
const open = () => void app.read(dialogNotifierProvider).showReportProblem();
const isGone = () => waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
const draft = () => app.read(reportDraftProvider);

test("a report is written, saved and handed over in the app of the user's choice", async () => {
  open();
  await tap("Start detailed logging");
  await tap("Got it");
  await isGone();
  open();
  await tell("It stops\nat srv.example");
  await tap("Cancel");
  await isGone();

  open();
  await waitFor(() => expect(screen.getByRole("textbox")).toHaveValue("It stops\nat srv.example"));
  await tap("Continue");
  await tap("GitHub");
  expect(await button("Open GitHub")).toBeDisabled();
  await tap("Share");
  await tap("Open GitHub");
  await waitFor(() => expect(device.recorded.openedLinks).toHaveLength(1));
  await tap("Email");
  await tap("Open mail");
  await waitFor(() => expect(device.recorded.openedLinks).toHaveLength(2));
  await tap("Done");
  await isGone();

  expect(device.recorded.shares).toEqual([{ path: expect.stringMatching(/\/diagnostics-[^/]+\.bin$/) }]);
  const [issue, mail] = device.recorded.openedLinks.map((link) => new URL(link));
  expect(issue?.searchParams.get("title")).toBe("[Bug]: It stops");
  expect(mail?.searchParams.get("body")).toBe("It stops\nat srv.example");
  await waitFor(() => expect(draft()).toBe(""));
  await waitFor(() => expect(app.read(traceSessionProvider)).toBeNull());
});

test("a report that can't be packed can be tried again, and what comes of an earlier try doesn't count", async () => {
  const exporter = app.read(diagnosticsExporterProvider);
  const bundle = (path: string) => ({ path, encrypted: false });
  let finishFirst: (bundle: { path: string; encrypted: boolean }) => void = () => {};
  vi.spyOn(exporter, "export")
    .mockReturnValueOnce(new Promise((resolve) => (finishFirst = resolve)))
    .mockRejectedValueOnce(new Error("dead"))
    .mockResolvedValueOnce(bundle("/third.zip"));
  open();
  await tap("Skip");
  await tell("Nothing works");
  await tap("Continue");
  await tap("Back");
  await tap("Continue");
  await screen.findByText(/Could not prepare/);
  await tap("Back");
  await tap("Continue");
  await screen.findByText("Logs are not encrypted");
  await act(async () => finishFirst(bundle("/first.zip")));
  expect(screen.getAllByText("third.zip")).not.toHaveLength(0);
  expect(screen.queryByText("first.zip")).toBeNull();
  device.switches.turn({ userAgrees: false });
  await tap("Share");
  expect(await button("Open bot")).toBeDisabled();
  await tap("Done");
  await isGone();
  const restarted = await startForTest(device.connect());
  expect(restarted.read(reportDraftProvider)).toBe("Nothing works");
  restarted.dispose();
});

test("an unencrypted copy that can't be made says so", async () => {
  const toast = vi.spyOn(app.read(inAppNotificationControllerProvider), "showErrorToast");
  open();
  await tap("Skip");
  await tap("Continue");
  await tap("Local only");
  await button("Save an unencrypted copy");
  vi.spyOn(app.read(korvaneCoreServiceProvider), "exportDiagnostics").mockRejectedValue(new Error("no space left"));
  await tap("Save an unencrypted copy");
  await waitFor(() => expect(toast).toHaveBeenCalledWith("Could not save the file"));
  await tap("Done");
  await isGone();
});

test("where the maker takes uploads, the app can send the report by itself", async () => {
  open();
  await tap("Skip");
  await tap("Continue");
  await tap("Korvane");
  await tap("Send to Korvane");
  await screen.findByText(/Could not send/);
  await tap("Send to Korvane");
  await screen.findByText("Report sent. Thank you!");
  expect(await button("Email")).toBeDisabled();
  expect(screen.queryByRole("button", { name: "Back" })).toBeNull();
  expect(uploads.map(({ length }) => length > 256)).toEqual([true, true]);
  await tap("Done");
  await isGone();
});
