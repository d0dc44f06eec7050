import { letArrowKeysMoveFocus } from "./arrow_keys.ts";
import { FocusKeeper } from "./focus_keeper.ts";
import { isOkKey } from "./keyboard_const.ts";

/** What every screen needs to be used by remote control or keyboard. Call it once for the page. */
export function supportRemoteControl(): void {
  letArrowKeysMoveFocus();
  new FocusKeeper().start();
  window.addEventListener("keydown", ignoreOkRepeat, true);
}

/** A held OK key would tap again and again, also in the dialog that it has just opened. In a text it adds lines. */
function ignoreOkRepeat(event: KeyboardEvent) {
  const { target } = event;
  const isInText = target instanceof HTMLTextAreaElement || (target instanceof HTMLElement && target.isContentEditable);
  if (!event.repeat || !isOkKey(event) || isInText) return;
  event.preventDefault();
  event.stopPropagation();
}
