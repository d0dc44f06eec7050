import type { Observable } from "rxjs";

export interface DeviceInfo {
  readonly appName: string;
  readonly version: string;
  readonly buildNumber: string;
  readonly operatingSystem: string;
  readonly operatingSystemVersion: string;
  /** This build of the app is made for this processor architecture, such as "arm64". */
  readonly architecture: string;
  readonly processors: number;
  /** The app runs in the program of this name. */
  readonly executable: string;
}

export interface NetworkInterface {
  readonly name: string;
  /** The list holds IP addresses and leaves out loopback addresses. */
  readonly addresses: readonly string[];
}

export type AppLifecycle = "resumed" | "inactive" | "hidden" | "paused" | "detached";

export interface BatteryState {
  /** The level goes from 0 to 100. */
  readonly level: number;
  readonly discharging: boolean;
}

/** Describes an installed app, whether or not it has a launcher entry. */
export interface AppPackageInfo {
  readonly packageName: string;
  /** The launcher shows the app under this name. */
  readonly name: string;
  readonly isSystem: boolean;
}

export interface PickedFile {
  readonly name: string;
  readonly content: Uint8Array;
}

export interface SharedContent {
  readonly text?: string;
  /** The file lies in one of the app's directories. */
  readonly path?: string;
  readonly mimeType?: string;
}

export interface SystemBarStyle {
  /** The navigation bar's colour, such as "#121318". */
  readonly navigationBar: string;
  /** Whether the icons of both bars are dark, to be read on a light page. */
  readonly darkIcons: boolean;
}

export interface Device {
  info(): Promise<DeviceInfo>;
  /** Returns the user's languages in order of preference, as tags such as "pt-BR". */
  locales(): Promise<string[]>;
  timeZone(): Promise<string>;
  /** Returns the interfaces that have at least one address. */
  networkInterfaces(): Promise<NetworkInterface[]>;

  /** Returns the apps sorted by name. */
  installedApps(): Promise<AppPackageInfo[]>;
  /** Returns an icon of at least 48 pixels as a data URL, or null if the app has no icon or isn't installed. */
  appIcon(packageName: string): Promise<string | null>;

  readClipboard(): Promise<string | null>;
  writeClipboard(text: string): Promise<void>;

  /** Returns whether another app opened the address. */
  openLink(uri: string): Promise<boolean>;
  /** Returns whether the share sheet reports success. */
  share(content: SharedContent): Promise<boolean>;
  /** Returns null if the user cancels. `endings` are file extensions without the dot. */
  pickFiles(options: { endings?: readonly string[]; several?: boolean }): Promise<PickedFile[] | null>;
  /** Lets the user choose a place for the file, and returns false if the user cancels. */
  saveFile(name: string, content: Uint8Array): Promise<boolean>;

  /** Asks the user to rate the app in the store. "busy" means that the store can't ask at this moment. */
  requestReview(): Promise<"requested" | "busy" | "unavailable">;
  /** Returns the version of the app that the store offers, or null if it is unknown. */
  storeVersion(): Promise<string | null>;
  /** Returns whether the store opened at the app's listing. */
  openStoreListing(): Promise<boolean>;

  haptic(strength: "light" | "medium" | "heavy"): Promise<void>;
  requestHighestRefreshRate(): Promise<void>;
  /** Dresses the status bar and the navigation bar. The page calls it at its start and when its theme changes. */
  styleSystemBars(style: SystemBarStyle): Promise<void>;

  /** A new subscriber first gets the current state, if it is known. */
  lifecycle(): Observable<AppLifecycle>;
  /** A new subscriber first gets the current state, if it is known. */
  battery(): Observable<BatteryState>;
  /** Emits each link that opens the app, once. A link that came earlier, as at launch, waits for a subscriber. */
  links(): Observable<string>;
}
