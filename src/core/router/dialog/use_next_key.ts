import { type KeyboardEvent, useRef } from "react";
import { isOkKey } from "../../widget/keyboard_const.ts";

/** In the dialog's only field, the keyboard's "next" and Tab go on to the button that takes the text, past "Reset". */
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
