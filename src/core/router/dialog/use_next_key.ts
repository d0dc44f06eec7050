import { type KeyboardEvent, useRef } from "react";
import { isOkKey } from "../../widget/focus/keyboard_const.ts";

/** Makes the keyboard's "next" key and Tab jump from a dialog's only field to its OK button, skipping the others. */
export function useNextKey() {
  const target = useRef<HTMLButtonElement>(null);
  const onKeyDown = (event: KeyboardEvent) => {
    const isNext = isOkKey(event) || (event.key === "Tab" && !event.shiftKey);
    if (!isNext || event.nativeEvent.isComposing || event.defaultPrevented) return;
    event.preventDefault();
    target.current?.focus();
  };
  return { target, onKeyDown };
}
