import { type KeyboardEvent, useRef } from "react";
import { KeyboardConst } from "../../widget/keyboard_const.ts";

/** In the dialog's only field, the keyboard's "next" goes on to the button that takes the text. */
export function useNextKey() {
  const target = useRef<HTMLButtonElement>(null);
  const onKeyDown = (event: KeyboardEvent) => {
    const isNext = (KeyboardConst.select as readonly string[]).includes(event.key) && !event.nativeEvent.isComposing;
    if (!isNext || event.defaultPrevented) return;
    event.preventDefault();
    target.current?.focus();
  };
  return { target, onKeyDown };
}
