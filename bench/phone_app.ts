/*
 * Prepares a device with preferences and a profile of the wanted size, then runs a measurement on
 * the app built in dist. The profile is added through the interface at full speed, and a second,
 * slowed page is the one that is measured. Both pages talk to the same device, which is what
 * carries the profile from one to the other.
 */
import { chromium, type Page } from "playwright-core";
import { chromiumPath } from "../e2e/chromium.ts";
import { createDevice, type DevelopmentDevice } from "../host/device/create_device.ts";
import { serveApp } from "../host/serve_app.ts";
import type { PreferenceValue } from "../src/core/platform/preference_store.ts";
import { newSlowPhone } from "./slow_phone.ts";

interface Setting {
  /** How many the active profile has. */
  readonly proxies: number;
  /**
   * Spread after the two defaults, so an entry with the same key replaces the default.
   */
  readonly preferences?: Readonly<Record<string, PreferenceValue>>;
  /**
   * Appended to the app's address as it is, so it has to begin with a slash.
   */
  readonly path?: string;
}

/** Measures the built app on a slow phone, newly started on a device of its own. */
export async function inPhoneApp<T>(
  { proxies, preferences, path = "/" }: Setting,
  measure: (page: Page, device: DevelopmentDevice) => Promise<T>,
): Promise<T> {
  const device = createDevice();
  const store = device.connect().preferences;
  for (const [key, value] of Object.entries({ intro_completed: true, larkfell_logged_in: true, ...preferences })) {
    await store.write("plain", key, value);
  }
  const app = await serveApp({ device, pageFolder: "dist" });
  const browser = await chromium.launch({ executablePath: chromiumPath });
  try {
    await addProfile(await browser.newPage(), app.url, device, proxies);
    const page = await newSlowPhone(browser);
    await page.goto(app.url + path);
    await page.locator("#splash").waitFor({ state: "detached" });
    await page.waitForTimeout(2000); // the app loads the next pages and ends its start-up meanwhile
    // Without `await` the `finally` block would close the browser while the measurement still
    // runs.
    return await measure(page, device);
  } finally {
    await browser.close();
    await app.close();
    await device.close();
  }
}

/** Adds the profile in an earlier run of the app. */
async function addProfile(page: Page, url: string, device: DevelopmentDevice, proxies: number) {
  const links = Array.from({ length: proxies }, (_, i) => `trojan://secret@s${i}.example:443#Server%20${i}`);
  // Filled before the Clipboard button is pressed, as the links come from there.
  device.switches.turn({ clipboard: links.join("\n") });
  await page.goto(url);
  await page.getByRole("button", { name: "Add profile", exact: true }).click();
  await page.getByRole("button", { name: "Clipboard", exact: true }).click();
  await page.getByRole("button", { name: "Tap to connect" }).waitFor();
  await page.getByRole("dialog").waitFor({ state: "hidden" });
  await page.close();
}

/**
 * `map` makes a new array, so sorting leaves the runs in their order. Of three figures it takes
 * the second, of four the third, and of none it gives NaN.
 */
export const median = <Run>(runs: readonly Run[], figureOf: (run: Run) => number): number =>
  runs.map(figureOf).sort((a, b) => a - b)[runs.length >> 1] ?? Number.NaN;
