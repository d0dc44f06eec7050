import type { DeviceInfo } from "../platform/device.ts";

/** Where the app is handed out, with the names that servers and reports know. */
export const releases = {
  general: "general",
  googlePlay: "google-play",
  appStore: "app-store",
  microsoftStore: "microsoft-store",
} as const;

export type Release = keyof typeof releases;
type Environment = "prod" | "dev";

/** What the app knows about itself. */
export class AppInfoEntity {
  readonly name: string;
  readonly version: string;
  readonly buildNumber: string;
  readonly operatingSystem: string;
  readonly operatingSystemVersion: string;
  readonly release: Release;
  readonly environment: Environment;

  constructor(device: DeviceInfo, release: Release, environment: Environment) {
    this.name = device.appName;
    this.version = device.version;
    this.buildNumber = device.buildNumber;
    this.operatingSystem = device.operatingSystem;
    this.operatingSystemVersion = device.operatingSystemVersion;
    this.release = release;
    this.environment = environment;
  }

  /** By the names at its end, subscription servers tell which formats the app reads. */
  get userAgent(): string {
    return `KorvaneNext/${this.version} (${this.operatingSystem}) like ClashMeta v2ray sing-box`;
  }

  get presentVersion(): string {
    return this.environment === "prod" ? this.version : `${this.version} ${this.environment}`;
  }

  /** For logs and reports. */
  format(): string {
    return [
      `${this.name} v${this.version} (${this.buildNumber}) [${this.environment}]`,
      `${this.release} release`,
      `${this.operatingSystem} [${this.operatingSystemVersion}]`,
    ].join("\n");
  }
}
