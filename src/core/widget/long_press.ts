import type { MouseEvent } from "react";

/** For a finger that stays, which is a mouse's right button: `<ButtonBase onClick={open} {...longPress(test)} />`. */
export const longPress = (action: (() => unknown) | undefined) => ({
  onContextMenu(event: MouseEvent) {
    event.preventDefault();
    action?.();
  },
});
