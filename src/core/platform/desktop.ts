import type { Observable } from "rxjs";

/** What happened to the app's window. "close" is only the user's request: the window stays until the app acts. */
export type WindowEvent =
  "close" | "focus" | "blur" | "minimize" | "restore" | "resized" | "moved" | "maximize" | "unmaximize";

export type TrayEvent =
  { readonly kind: "iconMouseDown" | "iconRightMouseDown" } | { readonly kind: "menuItemClick"; readonly key?: string };

/** The app's window and its tray icon. A phone or a TV sends no event, and need not serve this at all. */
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
