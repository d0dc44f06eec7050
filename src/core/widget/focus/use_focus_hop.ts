import { useEffect, useRef } from "react";
import type { FocusScope } from "./focus_scope.ts";
import type { Direction } from "./nearest_in_direction.ts";

const directions = { vertical: ["up", "down"], horizontal: ["left", "right"] };

/**
 * Where an arrow key finds nothing more in one part of the screen, it goes over to the other one. Gives the `ref` of the
 * element around both.
 */
export function useFocusHop(axis: "vertical" | "horizontal", one: FocusScope, other: FocusScope) {
  const frame = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const hop = (event: CustomEvent<Direction>) => {
      if (!directions[axis].includes(event.detail)) return;
      const target = one.hasFocus ? other : other.hasFocus ? one : null;
      if (target?.requestFocus()) event.preventDefault();
    };
    const element = frame.current;
    element?.addEventListener("focusedge", hop);
    return () => element?.removeEventListener("focusedge", hop);
  }, [axis, one, other]);
  return frame;
}
