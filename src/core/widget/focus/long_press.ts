import type { KeyboardEvent, MouseEvent } from "react";
import { isOkKey } from "./keyboard_const.ts";

/** Milliseconds, as Android counts them for a finger. */
const longPressTime = 500;

/**
 * For a finger that stays, a mouse's right button and a remote control's OK key that is held:
 * `<ButtonBase onClick={open} {...longPress(test)} />`.
 */
export const longPress = (action: (() => unknown) | undefined) => ({
  onContextMenu(event: MouseEvent) {
    event.preventDefault();
    action?.();
  },
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (!action || !isOkKey(event)) return;
    event.preventDefault(); // only the release tells whether it is a tap
    if (!event.repeat) timeKeyPress(event.currentTarget, action);
  },
});

function timeKeyPress(button: HTMLElement, onLongPress: () => unknown) {
  const finish = (action: () => unknown) => {
    clearTimeout(timer);
    window.removeEventListener("keyup", onKeyUp);
    if (document.activeElement === button) action();
  };
  const onKeyUp = (event: globalThis.KeyboardEvent) => {
    if (isOkKey(event)) finish(() => button.click());
  };
  const timer = setTimeout(() => finish(onLongPress), longPressTime);
  window.addEventListener("keyup", onKeyUp);
}
