/*
 * Exercises the life of the front core through the core service: set-up, failure, death, closing,
 * downloads and calls that get no answer. One simulated device serves all the tests, while each
 * test gets its own container and service. A local HTTP server holds back its responses, so that a
 * test decides when a download ends, and spies on the platform's channels or network make single
 * steps fail or stay silent. What a test changes on the device or the platform has to be undone
 * before the next one.
 */
import { once } from "node:events";
import { createServer as createHttpServer, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { Code } from "@connectrpc/connect";
import { NEVER } from "rxjs";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { makeServerCertificate } from "../../host/core/server_certificate.ts";
import { createDevice } from "../../host/device/create_device.ts";
import type { UntypedChannels } from "../../testing/channels_for_test.ts";
import { freePort } from "../../testing/free_port.ts";
import { stub } from "../../testing/stub.ts";
import { inAppNotificationControllerProvider } from "../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../core/platform/platform_provider.ts";
import { ProviderContainer } from "../core/state/container.ts";
import { failure, success } from "../core/utils/result.ts";
import { coreRestartSignalProvider } from "./core_restart_signal.ts";
import type { KorvaneCoreService } from "./korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "./korvane_core_service_provider.ts";

const device = createDevice();
const platform = device.connect();
let container: ProviderContainer;
let core: KorvaneCoreService;

/** Answers a download when the test says so. */
const downloads = createHttpServer().listen(0, "127.0.0.1");

beforeEach(() => {
  container = new ProviderContainer({ overrides: [stub(platformProvider, () => platform)] });
  core = container.read(korvaneCoreServiceProvider);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  container.dispose();
});
afterAll(async () => {
  downloads.close();
  await device.close();
});

async function startDownload(cancel?: AbortSignal) {
  // The listener has to be in place before the download starts, or the request could be missed.
  const asked = once(downloads, "request");
  const url = `http://127.0.0.1:${(downloads.address() as AddressInfo).port}/`;
  const download = core.fetchUrl(url, 5000, "test", { cancel });
  const [, response] = (await asked) as [unknown, ServerResponse];
  // The download is wrapped in an object because an async function that returned the bare promise
  // would wait for its end, which can't come before `finish` is called.
  return { download, finish: () => response.end("done") };
}

/** Has the platform host answer a method otherwise than it does. */
function change(method: string, answer: (args: object, pass: (args: object) => Promise<unknown>) => Promise<unknown>) {
  // This is read before the spy replaces it. Otherwise `pass` would call the mock again, without
  // end.
  const { invoke } = platform.channels as UntypedChannels;
  return vi.spyOn(platform.channels as UntypedChannels, "invoke").mockImplementation((channel, asked, args) => {
    const pass = (args: unknown) => invoke(channel, asked, args);
    return asked === method ? answer(args as object, pass) : pass(args);
  });
}

test("two set-ups at once start one front core, and calls wait for it", async () => {
  const invoke = vi.spyOn(platform.channels as UntypedChannels, "invoke");
  const address = core.getLANIP();
  expect(await Promise.all([core.setup(), core.setup()])).toEqual([success(), success()]);
  expect(await address).toMatchObject({ ok: true });
  expect(invoke.mock.calls.filter(([, method]) => method === "setup")).toHaveLength(1);
  // The signal counts set-ups, not starts: the second set-up finds the front core alive and starts
  // nothing, but raises the counter too.
  expect(container.read(coreRestartSignalProvider)).toBe(2);
});

test.each<[string, Parameters<typeof change>]>([
  ["server", ["get_grpc_server_public_key", async () => (await makeServerCertificate()).certificate]],
  [
    "client",
    ["setup", async (args, pass) => pass({ ...args, clientCertificate: (await makeServerCertificate()).certificate })],
  ],
])("a %s with a wrong certificate lets no call through", async (_, lie) => {
  const lying = change(...lie);
  const result = await core.setup();
  expect(result).toMatchObject({ ok: false });
  // The failed set-up leaves an error as the state, so the call fails at once with the same text
  // instead of waiting. Only another set-up clears it.
  expect(await core.getLANIP()).toEqual(result);
  lying.mockRestore();
  expect(await core.setup()).toEqual(success());
  expect(await core.getLANIP()).toMatchObject({ ok: true });
});

test("a port that is taken is given up for another one", async () => {
  const front = await freePort();
  const other = createHttpServer().listen(front, "127.0.0.1");
  await once(other, "listening");
  const file = `${(await platform.files.directories()).baseDir}/grpc_ports.json`;
  // The saved ports have to be there before the set-up, so that it first tries the one that
  // `other` occupies.
  await platform.files.write(file, new TextEncoder().encode(JSON.stringify({ front, background: front + 1 })));
  expect(await core.setup()).toEqual(success());
  expect(await core.getLANIP()).toMatchObject({ ok: true });
  expect(new TextDecoder().decode(await platform.files.read(file))).not.toContain(`"front":${front}`);
  other.close();
});

test("a front core that does not open its port is a failure that the user sees", async () => {
  const toasts: unknown[] = [];
  container.read(inAppNotificationControllerProvider).toasts.subscribe((toast) => toasts.push(toast));
  const statuses: string[] = [];
  core.watchStatus().subscribe(({ name }) => statuses.push(name));
  device.scenarios.turn("front-dead");
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const ready = vi.fn();
  core.prepare();
  core.init().then(ready);
  // Each poll moves the fake clock on by a second and then hands the spy to `expect`, so the
  // timeouts pass without a real wait.
  const wait = () => vi.advanceTimersByTimeAsync(1000).then(() => ready);
  await expect.poll(wait).toHaveBeenCalled();
  // The device is shared, so the scenario would break the later tests if it stayed on.
  device.scenarios.turn("front-dead", false);
  const message = "the core did not open its port";
  // The lengths have to match too: `prepare` followed by `init` must show one toast, not two.
  expect(toasts).toMatchObject([{ kind: "error", message }]);
  expect(statuses.at(-1)).toBe("CoreStopped");
  expect(await core.getLANIP()).toEqual(failure(message));
});

test("a front core that has died comes back for calls and for transfers, unless it can't", async () => {
  await core.setup();
  // This goes past FrontCore, whose state stays "open". Only the greeting before the next use
  // finds out that the front core is gone.
  const die = () => core.coreInterface.fgClient.close({});
  await die();
  const [{ download, finish }, address] = await Promise.all([startDownload(), core.getLANIP()]);
  finish();
  expect((await download).statusCode).toBe(200);
  expect(address.ok).toBe(true);

  await die();
  // The revival now fails, which turns the state into an error. That ends the wait of the queued
  // call and then of the transfer.
  const failing = change("setup", async () => Promise.reject(new Error("no memory is left")));
  expect(await core.getLANIP()).toEqual(failure("no memory is left"));
  await expect(core.fetchUrl("http://127.0.0.1/", 5000, "test")).rejects.toThrow("no memory is left");

  failing.mockRestore();
  let tap: Promise<unknown> | undefined;
  change("setup", async (args, pass) => {
    // Only the first request fails. By the second one `tap` is set, so the set-up that the tap
    // asks for goes through.
    if (tap) return pass(args);
    tap = core.ensureSetUp(); // the user taps on connect meanwhile
    throw new Error("no time is left");
  });
  expect(await core.setup()).toEqual(failure("no time is left"));
  expect(await tap).toEqual(success());
  await expect.poll(() => core.getLANIP(), { timeout: 5000 }).toMatchObject({ ok: true });
});

test("a download keeps the front open until it ends", async () => {
  await core.setup();
  const first = await startDownload();
  await core.closeFront();
  // The close is only pending while the download runs, so calls are still answered.
  expect(await core.getLANIP()).toMatchObject({ ok: true });
  // This takes the pending close back, so the end of the first download closes nothing.
  await core.setup(); // the app is back
  first.finish();
  await first.download;
  expect(await core.getLANIP()).toMatchObject({ ok: true });

  const second = await startDownload();
  await core.closeFront();
  second.finish();
  expect(new TextDecoder().decode((await second.download).body)).toBe("done");
  let isAnswered = false;
  // The end of the second download has queued the close. The call either sees the closed state at
  // once or finds it when its turn comes, and then waits for the next set-up.
  const address = core.getLANIP().then(() => {
    isAnswered = true;
  });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(isAnswered).toBe(false);
  await core.setup();
  await address;
});

test("a download is cancelled at any time", async () => {
  const waiting = new AbortController();
  // Nothing is set up yet, so this download is still waiting for the front core when it is
  // aborted, and its address is never asked.
  const early = core.fetchUrl("http://127.0.0.1/", 5000, "test", { cancel: waiting.signal });
  waiting.abort();
  await expect(early).rejects.toMatchObject({
    code: Code.Canceled,
    rawMessage: "cancelled while waiting for the core",
  });

  await core.setup();
  const running = new AbortController();
  const { download } = await startDownload(running.signal);
  running.abort();
  await expect(download).rejects.toMatchObject({ code: Code.Canceled });

  const late = new AbortController();
  const { download: whole, finish } = await startDownload(late.signal);
  finish();
  expect((await whole).statusCode).toBe(200);
  // An abort after the end must have no effect.
  late.abort();
});

test("a call that is never answered holds up the next one for 30 s, but no transfer", async () => {
  await core.setup();
  // Only these two are faked, so `setImmediate` below still runs in real time.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const { request } = platform.network;
  const sent = new Promise<void>((resolve) => {
    vi.spyOn(platform.network, "request").mockImplementation((call, body) => {
      if (!call.url.endsWith("/Parse")) return request(call, body);
      resolve();
      return NEVER;
    });
  });
  const silent = core.generateFullConfigByPath("");
  // The silent call has to occupy the queue before the next one is added.
  await sent;
  const next = core.configInspect("text");
  // This call is answered while the queue is blocked, so it can't be waiting in it.
  expect(await core.getLANIP()).toMatchObject({ ok: true });
  await vi.advanceTimersByTimeAsync(29_000);
  const answered = vi.fn();
  next.then(answered);
  // Callbacks that are already due run first, so an answer that came too early would be noticed.
  await new Promise((resolve) => setImmediate(resolve));
  expect(answered).not.toHaveBeenCalled();
  // 29,000 ms and 1,000 ms make up the 30 s after which the silent call fails and the next one
  // gets its turn.
  await vi.advanceTimersByTimeAsync(1000);
  expect(await silent).toMatchObject({ ok: false });
  expect((await next).protection).toBe("none");
});
