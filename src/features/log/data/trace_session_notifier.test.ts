/*
 * Runs detailed logging sessions on a test device whose clock stands still until a test moves it.
 * `open` replaces the running app with a new one on the same platform, so what was stored before
 * is found again, as after a real restart. The tests then start and stop sessions, move time or
 * time zone, and compare what the core would be told, which keys are still stored and which toasts
 * appeared. Because an ending session does part of its work after the call that caused it,
 * `hasEnded` waits for the outcome instead of checking once.
 */
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import type { LogLevel } from "../../../singbox/model/log_level.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { traceSessionProvider } from "./trace_session_notifier.ts";

/**
 * One platform serves all tests here, so preferences carry over from one to the next. A test has
 * to see its session ended, or the following one starts with it.
 */
const device = createDevice();
const platform = device.connect();
let app: ProviderContainer;
let toasts: string[];

beforeEach(() => {
  // Timeouts and the date move together under the tests' control, while other timers such as
  // intervals stay real. Starting at 12:00 makes a ten-minute session end at 12:10.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"], now: new Date("2026-03-01T12:00:00Z") });
});
afterEach(() => {
  // The app goes first, because its disposal clears the session's timeout, which has to reach the
  // same faked `clearTimeout` that belongs to it.
  app.dispose();
  vi.useRealTimers();
});
afterAll(() => device.close());

async function open(level?: LogLevel) {
  // There is no app before the first test, and later this may be one that was disposed already.
  app?.dispose();
  app = await startForTest(platform);
  await app.read(translationsProvider.future);
  toasts = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  // Without a level the stored one stays, which is what a test needs to reopen the app in the
  // middle of a session.
  if (level) await app.read(ConfigOptions.logLevel.notifier).update(level);
  return app.read(traceSessionProvider.notifier);
}

/** The level, when the core leaves it by itself, and for which. */
async function sentToCore() {
  const options = (await app.read(ConfigOptions.singboxConfigOptions.future)).toJson();
  return [options["log-level"], options["log-level-until"], options["log-level-after"]];
}
/**
 * Both keys that a session stores begin with "trace", so an empty list means that nothing of it is
 * left.
 */
const keys = async () => Object.keys(await platform.preferences.load("plain")).filter((key) => key.startsWith("trace"));
/**
 * When a session is found to be over at startup, its state is null at once but its keys are
 * removed later, so both have to be polled together.
 */
const hasEnded = () => expect.poll(async () => [app.read(traceSessionProvider), await keys()]).toEqual([null, []]);

test("detailed logging lasts ten minutes from its last start, and then the user's level is back", async () => {
  const session = await open("debug");
  await session.start();
  expect(await sentToCore()).toEqual(["trace", "2026-03-01T12:10:00.000Z", "debug"]);
  // Five minutes in, the second start moves the end from 12:10 to 12:15 and keeps "debug" as the
  // level to return to, although the current level is "trace" by then. Another 599 seconds lead to
  // 12:14:59, past the first end and one second before the new one.
  vi.advanceTimersByTime(300_000);
  await session.start();
  vi.advanceTimersByTime(599_000);
  expect(await sentToCore()).toEqual(["trace", "2026-03-01T12:15:00.000Z", "debug"]);
  vi.advanceTimersByTime(1000);
  await hasEnded();
  expect(await sentToCore()).toEqual(["debug", "", ""]);
  expect(toasts).toEqual([expect.stringContaining("Detailed logging ended")]);
});

test("a session outlives the app, and one that ran out meanwhile ends without a word", async () => {
  await (await open("info")).start();
  // Setting the time moves the date without firing timeouts, so the session is still stored when
  // the app opens with one minute left.
  vi.setSystemTime("2026-03-01T12:09:00Z");
  await open();
  expect(app.read(traceSessionProvider)).toEqual(new Date("2026-03-01T12:10:00Z"));
  app.dispose();
  // Exactly at the end no time is left, which already counts as over. An end found at startup
  // shows no toast, unlike one that the timer brings about.
  vi.setSystemTime("2026-03-01T12:10:00Z");
  await open();
  expect(app.read(traceSessionProvider)).toBeNull();
  await hasEnded();
  expect(app.read(ConfigOptions.logLevel)).toBe("info");
  expect(toasts).toEqual([]);
});

test("neither another time zone nor a clock that is set back prolongs a session", async () => {
  vi.stubEnv("TZ", "Asia/Tehran");
  onTestFinished(() => void vi.unstubAllEnvs());
  await (await open("info")).start();
  // The end is stored in UTC, so reading it in another zone gives the same moment.
  vi.stubEnv("TZ", "America/New_York");
  await open();
  expect(app.read(traceSessionProvider)).toEqual(new Date("2026-03-01T12:10:00Z"));
  // Seen from 11:30, the end at 12:10 is 40 minutes away. That is more than a session can last, so
  // it is ended instead of resumed.
  vi.setSystemTime("2026-03-01T11:30:00Z");
  await open();
  expect(app.read(traceSessionProvider)).toBeNull();
  await hasEnded();
  expect(app.read(ConfigOptions.logLevel)).toBe("info");
});

test("a level that the user picks meanwhile stays, and a start right after a stop counts", async () => {
  const session = await open("warn");
  await session.start();
  await app.read(ConfigOptions.logLevel.notifier).update("error");
  // The stop is deliberately not awaited: the start has to queue behind it. Only then does it find
  // no active session and note "error", the level picked meanwhile, as the one to return to.
  void session.stop();
  await session.start();
  expect(await sentToCore()).toEqual(["trace", "2026-03-01T12:10:00.000Z", "error"]);
  await session.stop();
  expect(app.read(ConfigOptions.logLevel)).toBe("error");
  expect(toasts).toEqual([]);
});
