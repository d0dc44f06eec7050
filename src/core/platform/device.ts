import type { Observable } from "rxjs";

export interface DeviceInfo {
  readonly appName: string;
  readonly version: string;
  readonly buildNumber: string;
  readonly operatingSystem: string;
  readonly operatingSystemVersion: string;
  /** What this build of the app is made for, such as "arm64". */
  readonly architecture: string;
  readonly processors: number;
  /** The name of the program that runs the app. */
  readonly executable: string;
}

export interface NetworkInterface {
  readonly name: string;
  /** IP addresses, those that lead back to the device left out. */
  readonly addresses: readonly string[];
}

export type AppLifecycle = "resumed" | "inactive" | "hidden" | "paused" | "detached";

export interface BatteryState {
  /** 0 to 100. */
  readonly level: number;
  readonly discharging: boolean;
}

/** An app on the device, with or without a launcher entry. */
export interface AppPackageInfo {
  readonly packageName: string;
  /** As the launcher shows it. */
  readonly name: string;
  readonly isSystem: boolean;
}

export interface PickedFile {
  readonly name: string;
  readonly content: Uint8Array;
}

export interface SharedContent {
  readonly text?: string;
  /** A file of the app. */
  readonly path?: string;
  readonly mimeType?: string;
}

export interface Device {
  info(): Promise<DeviceInfo>;
  /** What the user prefers, best first, as language tags such as "pt-BR". */
  locales(): Promise<string[]>;
  timeZone(): Promise<string>;
  /** Those with at least one address. */
  networkInterfaces(): Promise<NetworkInterface[]>;

  /** In the order of their names. */
  installedApps(): Promise<AppPackageInfo[]>;
  /** A picture of at least 48 pixels as a data URL; none for an app that has none or isn't there. */
  appIcon(packageName: string): Promise<string | null>;

  readClipboard(): Promise<string | null>;
  writeClipboard(text: string): Promise<void>;

  /** Whether another app opened the address. */
  openLink(uri: string): Promise<boolean>;
  /** Whether the share sheet reports success. */
  share(content: SharedContent): Promise<boolean>;
  /** None when the user cancels. Endings are given without a dot. */
  pickFiles(options: { endings?: readonly string[]; several?: boolean }): Promise<PickedFile[] | null>;
  /** Whether the user chose a place for it. */
  saveFile(name: string, content: Uint8Array): Promise<boolean>;

  /** Asks the user to rate the app in the store; "busy" is a moment at which the store doesn't ask. */
  requestReview(): Promise<"requested" | "busy" | "unavailable">;
  /** The version of the app that the store has; none when the store doesn't tell. */
  storeVersion(): Promise<string | null>;
  /** Whether the store opened at the app's listing. */
  openStoreListing(): Promise<boolean>;

  haptic(strength: "light" | "medium" | "heavy"): Promise<void>;
  requestHighestRefreshRate(): Promise<void>;

  /** Every one of these first gives the present state, if there is one. */
  lifecycle(): Observable<AppLifecycle>;
  battery(): Observable<BatteryState>;
  /** Links that other apps open with this one, the one that started it included. */
  links(): Observable<string>;
}
