import DragHandleIcon from "@mui/icons-material/DragHandleRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef, useState } from "react";
import { useTranslations } from "../../localization/use_translations.ts";

interface Props {
  /** Changes when the row has moved. */
  index: number;
  onGrab: (event: PointerEvent<HTMLElement>) => void;
  /** By one place up or down. */
  onStep: (step: -1 | 1) => void;
}

/** Takes hold of a row of a list: by finger or mouse, or with the OK key of a remote control and then its arrow keys. */
export function DragHandle({ index, onGrab, onStep }: Props) {
  const { reorder } = useTranslations().pages.profiles;
  const button = useRef<HTMLButtonElement>(null);
  const [isHeld, setHeld] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the row has moved, maybe out of sight
  useLayoutEffect(() => {
    if (isHeld) button.current?.scrollIntoView({ block: "nearest" });
  }, [isHeld, index]);

  const move = (event: KeyboardEvent) => {
    const step = event.key === "ArrowUp" ? -1 : event.key === "ArrowDown" ? 1 : undefined;
    if (!isHeld || !step) return;
    event.preventDefault();
    onStep(step);
  };
  return (
    <Tooltip title={reorder}>
      <IconButton
        ref={button}
        aria-pressed={isHeld}
        onPointerDown={onGrab}
        onClick={({ detail }) => detail === 0 && setHeld(!isHeld)} // a pointer has its own way
        onKeyDown={move}
        onBlur={() => setHeld(false)}
        sx={{ alignSelf: "center", cursor: "grab", touchAction: "none" }}
      >
        <DragHandleIcon />
      </IconButton>
    </Tooltip>
  );
}
