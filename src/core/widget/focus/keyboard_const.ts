/** Keys by `KeyboardEvent.key`; the numpad's Enter counts as Enter. */
export const KeyboardConst = {
  select: ["Select", "Enter"],
  activate: ["Select", "Enter", " "],
  verticalArrows: ["ArrowUp", "ArrowDown"],
  horizontalArrows: ["ArrowLeft", "ArrowRight"],
} as const satisfies Record<string, readonly string[]>;

/** The key in the centre of a remote control's arrows. */
export const isOkKey = ({ key }: { key: string }): boolean => (KeyboardConst.select as readonly string[]).includes(key);
