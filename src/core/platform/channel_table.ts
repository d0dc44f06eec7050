import type { CoreAlert } from "../../singbox/model/core_status.ts";

/**
 * Lists every method that the page calls on a channel, with its argument and its answer. Each of them may also fail
 * with a `PlatformError`.
 */
export interface MethodChannels {
  /** Starts and stops the two cores. A port that can't be bound fails the call with the code "port_in_use". */
  "com.korvane.app/method": {
    /** Replaces the front core, if one runs, with a new one. Its port may open after the answer. */
    setup(core: CoreArguments): null;
    /** Returns the certificate (PEM) that both cores show. It must not change while a core runs. */
    get_grpc_server_public_key(): string;
    /**
     * Starts the VPN service with the background core, for the profile with this file and name. Returns true once the
     * port is open or if the service runs already, and false if the service ended instead, after its alert.
     */
    start(core: CoreArguments & { readonly path: string; readonly name: string }): boolean;
    /**
     * Ends the tunnel, the background core and the service, also while `start` is still at work, and answers once the
     * port is closed or if nothing ran.
     */
    stop(): null;
  };

  "com.korvane.app/platform": {
    is_foldable(): boolean;
    is_television(): boolean;
    /** Returns the version of Android, such as "14". */
    os_version(): string;
    region_hints(): DeviceRegion;
    /** Opens the system's VPN settings, where the user turns on always-on VPN. */
    open_vpn_settings(): null;
    is_ignoring_battery_optimizations(): boolean;
    /** Asks the user to exempt the app. The page then calls `is_ignoring_battery_optimizations` again. */
    request_ignore_battery_optimizations(): null;
  };

  "com.korvane.app/widget": {
    /** Redraws the home-screen widget from the JSON text that `home_widget_snapshot.ts` makes. */
    update(snapshot: string): null;
    /** Returns true, once for each tap, if the app's own widget sent the link with this command. */
    takeLink(command: string): boolean;
    /** Moves the app to the background. The back key uses it too, so a shell without a widget still serves it. */
    toBack(): null;
  };

  "com.korvane.app/opened_files": {
    /** Returns the documents that the user has opened with the app since the last call. */
    take(): readonly OpenedFile[];
  };

  /** Colours are 32-bit ARGB integers. The app keeps its own colours if both methods return null. */
  "com.korvane.app/dynamic_color": {
    /**
     * Returns the 65 colours of the wallpaper's five palettes (primary, secondary, tertiary, neutral, neutral variant),
     * each in 13 tones from black to white.
     */
    getCorePalette(): readonly number[] | null;
    /** The page asks for the accent colour only if there is no palette. */
    getAccentColor(): number | null;
  };
}

/** Lists every channel on which the device sends events, with the type of an event. */
export interface EventChannels {
  /** A new subscriber gets the current status at once. */
  "com.korvane.app/service.status": { readonly status: ServiceStatus };
  /** Every end of the service that nobody asked for, a refused start included, sends an alert before its "stopped". */
  "com.korvane.app/service.alerts": { readonly alert: CoreAlert; readonly message?: string };
  /** An event says that files are waiting for `take`. */
  "com.korvane.app/opened_files": "opened";
}

export interface CoreArguments {
  /** The core serves its gRPC API on 127.0.0.1 at this port. */
  readonly port: number;
  /** The core accepts only the client that shows this certificate (PEM). */
  readonly clientCertificate: string;
}

/**
 * "started" means that the background core answers, not that the tunnel is up. "stopping" is sent only for a stop that
 * was asked for.
 */
export type ServiceStatus = "stopped" | "starting" | "started" | "stopping";

/** Countries are two-letter codes, and the time zone is a name such as "Asia/Tehran". An unknown value is null. */
export interface DeviceRegion {
  readonly network_country: string | null;
  readonly sim_country: string | null;
  readonly time_zone: string | null;
}

/** A file comes either as `bytes` or as a `path` that `Files.read` accepts. */
export interface OpenedFile {
  readonly name?: string;
  readonly bytes?: Uint8Array;
  readonly path?: string;
}
