/*
 * Plays a desktop window and its tray icon as one state object and two streams of events. What a
 * user does enters through send or sendFromTray, which replace the state first and emit
 * afterwards, so a listener that asks about the window already sees the outcome. The app's calls
 * come through desktop: some change the state silently, while minimize, restore and focus go
 * through send and so emit their event too.
 */
import { defer, Subject } from "rxjs";
import type { Desktop, TrayEvent, WindowEvent } from "../../src/core/platform/desktop.ts";

export interface WindowState {
  readonly isVisible: boolean;
  readonly isMinimized: boolean;
  readonly isMaximized: boolean;
  readonly isFocused: boolean;
  readonly size: readonly [width: number, height: number];
  readonly position: readonly [x: number, y: number];
  readonly isDestroyed: boolean;
  readonly isTrayMenuOpen: boolean;
  readonly isTrayDestroyed: boolean;
}

const opened: WindowState = {
  isVisible: true,
  isMinimized: false,
  isMaximized: false,
  isFocused: true,
  size: [868, 668],
  position: [100, 100],
  isDestroyed: false,
  isTrayMenuOpen: false,
  isTrayDestroyed: false,
};

/** What has become of the window when it sends an event. */
const changes: Readonly<Record<WindowEvent, Partial<WindowState>>> = {
  close: {},
  focus: { isFocused: true },
  blur: { isFocused: false },
  minimize: { isMinimized: true, isFocused: false },
  restore: { isMinimized: false },
  resized: {},
  moved: {},
  maximize: { isMaximized: true },
  unmaximize: { isMaximized: false },
};

/**
 * The type of the record demands an entry for every WindowEvent, so its keys make a full list.
 */
export const windowEventNames = Object.keys(changes) as readonly WindowEvent[];

/** A window with a tray icon that exists in memory only, and sends events only when someone plays its user. */
export class DesktopWindow {
  #state = opened;
  readonly #windowEvents = new Subject<WindowEvent>();
  readonly #trayEvents = new Subject<TrayEvent>();

  get state(): WindowState {
    return this.#state;
  }

  /**
   * The geometry is laid over the event's own change: send("resized", { size: [900, 700] }) alters
   * the size alone, since "resized" has an empty change. A destroyed window drops the event.
   */
  send(event: WindowEvent, geometry: Partial<Pick<WindowState, "size" | "position">> = {}) {
    if (this.#state.isDestroyed) return;
    this.#change({ ...changes[event], ...geometry });
    this.#windowEvents.next(event);
  }

  sendFromTray(event: TrayEvent) {
    if (this.#state.isTrayDestroyed) return;
    // A choice from the tray closes its menu before the listeners hear of it.
    this.#change({ isTrayMenuOpen: false });
    this.#trayEvents.next(event);
  }

  /** The app's side of it. */
  readonly desktop: Desktop = {
    windowEvents: () =>
      defer(() => {
        if (this.#state.isDestroyed) this.#state = opened; // a page that begins to listen is the app started anew
        return this.#windowEvents;
      }),
    show: async () => this.#change({ isVisible: true }),
    // Hiding takes the focus away without a "blur" event, because it doesn't go through send.
    hide: async () => this.#change({ isVisible: false, isFocused: false }),
    minimize: async () => this.send("minimize"),
    restore: async () => this.send("restore"),
    focus: async () => this.send("focus"),
    isVisible: async () => this.#state.isVisible,
    isMinimized: async () => this.#state.isMinimized,
    isMaximized: async () => this.#state.isMaximized,
    getSize: async () => this.#state.size,
    getPosition: async () => this.#state.position,
    // The tray has a flag of its own and goes on sending events until destroyTray.
    destroy: async () => this.#change({ isDestroyed: true, isVisible: false, isFocused: false }),

    trayEvents: () => this.#trayEvents.asObservable(),
    popUpContextMenu: async () => this.#change({ isTrayMenuOpen: true }),
    destroyTray: async () => this.#change({ isTrayDestroyed: true }),
  };

  #change(change: Partial<WindowState>) {
    this.#state = { ...this.#state, ...change };
  }
}
