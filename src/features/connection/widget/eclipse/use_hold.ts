import { type KeyboardEvent, type MouseEvent, type PointerEvent, useEffect, useRef, useState } from "react";
import { KeyboardConst } from "../../../../core/widget/focus/keyboard_const.ts";

export const holdTime = 1500;
/** A press that lasts longer was meant as a hold. */
const longestTap = 500;

/**
 * A button that may ask to be held. A key that stays down counts as held, too, and never taps again and again, as
 * buttons do by themselves.
 */
export function useHold(onTap: (() => void) | undefined, onHold: (() => void) | undefined) {
  const [isPressed, setPressed] = useState(false);
  const isHeld = isPressed && !!onHold;
  const pressedAt = useRef(0);
  const latest = useRef(onHold);
  useEffect(() => {
    latest.current = onHold;
  });
  useEffect(() => {
    if (!isHeld) return;
    const timer = setTimeout(() => {
      setPressed(false);
      latest.current?.();
    }, holdTime);
    return () => clearTimeout(timer);
  }, [isHeld]);

  const press = () => {
    pressedAt.current = onHold ? performance.now() : Number.POSITIVE_INFINITY;
    setPressed(true);
  };
  const release = () => setPressed(false);
  const wasHold = () => performance.now() - pressedAt.current > longestTap;
  const isKey = ({ key }: KeyboardEvent) => (KeyboardConst.activate as readonly string[]).includes(key);
  /** The browser would make of these the very event of a screen reader's long press: some on the way down, some up. */
  const muteMenuKey = (event: KeyboardEvent) => {
    if (event.key === "ContextMenu" || (event.key === "F10" && event.shiftKey)) event.preventDefault();
  };

  return {
    isHeld,
    handlers: {
      onPointerDown: ({ button }: PointerEvent) => button === 0 && press(),
      onPointerUp: release,
      onPointerLeave: release,
      onPointerCancel: release,
      onBlur: release,
      onContextMenu(event: MouseEvent) {
        event.preventDefault();
        // A screen reader's long press comes as this event alone. A finger has to stay, and a right click is no hold.
        if (!isPressed && event.button !== 2) onHold?.();
      },
      onClick({ detail }: MouseEvent) {
        if (detail === 0 || !wasHold()) onTap?.(); // 0: a screen reader's, without a press
      },
      onKeyDown(event: KeyboardEvent) {
        if (!isKey(event)) return muteMenuKey(event);
        event.preventDefault();
        if (!event.repeat) press();
      },
      onKeyUp(event: KeyboardEvent) {
        if (!isKey(event)) return muteMenuKey(event);
        event.preventDefault();
        release();
        if (isPressed && !wasHold()) onTap?.();
      },
    },
  };
}
