import type { PickedFile, SharedContent, SystemBarStyle } from "../../src/core/platform/device.ts";

/** What the app asked for that a phone would do and this device only remembers. */
export interface Recorded {
  readonly haptics: ("light" | "medium" | "heavy")[];
  readonly systemBars: SystemBarStyle[];
  readonly openedLinks: string[];
  readonly shares: SharedContent[];
  readonly savedFiles: PickedFile[];
  /** States of the home-screen widget, as JSON texts. */
  readonly widgetUpdates: string[];
  /** System screens that were opened, and the launcher. */
  readonly openedScreens: ("launcher" | "vpn_settings" | "store_review" | "store_listing")[];
}

export const nothingRecorded = (): Recorded => ({
  haptics: [],
  systemBars: [],
  openedLinks: [],
  shares: [],
  savedFiles: [],
  widgetUpdates: [],
  openedScreens: [],
});
