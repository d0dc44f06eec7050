import { type BrowserContextOptions, chromium } from "playwright-core";
import { afterAll, expect, inject, onTestFinished, test } from "vitest";
import { createDevice } from "../host/device/create_device.ts";
import { serveApp } from "../host/serve_app.ts";
import type { PreferenceValue } from "../src/core/platform/preference_store.ts";
import { valueOrThrow } from "../src/core/utils/result.ts";
import { profileRepositoryProvider } from "../src/features/profile/data/profile_repository.ts";
import { korvaneCoreServiceProvider } from "../src/korvanecore/korvane_core_service_provider.ts";
import { startForTest } from "../testing/start_for_test.ts";
import { chromiumPath } from "./chromium.ts";

export const browserTest = test.skipIf(!chromiumPath);

const browser = chromiumPath ? await chromium.launch({ executablePath: chromiumPath }) : undefined;
afterAll(() => browser?.close());

const phone = { viewport: { width: 412, height: 915 }, hasTouch: true } satisfies BrowserContextOptions;

/** The preferences of someone who is past the intro and the login. */
export const signedIn = { intro_completed: true, larkfell_logged_in: true };

/** Opens a page, on a phone unless the options say otherwise. Errors that the page doesn't catch fail the test. */
export async function openPage(url: string, options: BrowserContextOptions = {}) {
  const page = await (browser as NonNullable<typeof browser>).newPage({ ...phone, ...options });
  const errors: Error[] = [];
  page.on("pageerror", (error) => errors.push(error));
  onTestFinished(async () => {
    await page.close();
    expect(errors).toEqual([]);
  });
  await page.goto(url);
  return page;
}

/** The app on a device of its own, for one test. */
export async function startApp(preferences: Readonly<Record<string, PreferenceValue>> = {}) {
  const device = createDevice();
  const store = device.connect().preferences;
  for (const [key, value] of Object.entries(preferences)) await store.write("plain", key, value);
  const serve = (port?: number) => serveApp({ device, pageFolder: inject("builtPage"), port });
  let app = await serve();
  onTestFinished(async () => {
    await app.close();
    await device.close();
  });

  /** Stores a profile, as if the user had added it earlier. */
  async function addProfile(content = "vless://id@a.example:443#A") {
    const earlier = await startForTest(device.connect());
    await earlier.read(korvaneCoreServiceProvider).setup();
    valueOrThrow(await (await earlier.read(profileRepositoryProvider.future)).addLocal(content));
    earlier.dispose();
  }

  const open = (path = "/", options?: BrowserContextOptions) => openPage(app.url + path, options);

  /** Ends the host and its tunnel, and gives what starts the host again at its address. */
  async function killHost() {
    await app.close();
    await (await device.vpnService()).stop();
    return async () => {
      app = await serve(Number(new URL(app.url).port));
    };
  }
  return { device, url: app.url, addProfile, open, killHost };
}
