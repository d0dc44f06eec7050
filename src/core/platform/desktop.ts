import type { Observable } from "rxjs";

/** The event "close" is only the user's request: the window stays open until the app acts. */
export type WindowEvent =
  "close" | "focus" | "blur" | "minimize" | "restore" | "resized" | "moved" | "maximize" | "unmaximize";

export type TrayEvent =
  { readonly kind: "iconMouseDown" | "iconRightMouseDown" } | { readonly kind: "menuItemClick"; readonly key?: string };

/** Controls the app's window and its tray icon on a desktop. A phone or a TV need not serve this group. */
export interface Desktop {
  windowEvents(): Observable<WindowEvent>;
  /** A minimised window stays minimised. */
  show(): Promise<void>;
  hide(): Promise<void>;
  minimize(): Promise<void>;
  restore(): Promise<void>;
  focus(): Promise<void>;
  /** A minimised window counts as visible. */
  isVisible(): Promise<boolean>;
  isMinimized(): Promise<boolean>;
  isMaximized(): Promise<boolean>;
  getSize(): Promise<readonly [width: number, height: number]>;
  getPosition(): Promise<readonly [x: number, y: number]>;
  /** Closes the window, which ends the app. */
  destroy(): Promise<void>;

  trayEvents(): Observable<TrayEvent>;
  popUpContextMenu(): Promise<void>;
  destroyTray(): Promise<void>;
}
