import { type ReactNode, useEffect } from "react";
import { useContainer } from "../../core/state/react.tsx";
import { isTextField } from "../../core/widget/focus/arrow_keys.ts";
import { intents } from "./intents.ts";

/** Keys that work on every screen, unless something on it uses them itself. */
export function ShortcutWrapper({ children }: { children: ReactNode }) {
  const app = useContainer();
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.defaultPrevented || event.repeat) return;
      if (isPaste(event) && !isWriting(event.target)) {
        event.preventDefault();
        void intents.PasteIntent(app);
      } else if (isSelect(event)) {
        event.preventDefault();
        activate(event.target);
      }
    };
    window.addEventListener("keydown", onKeyDown);
    return () => window.removeEventListener("keydown", onKeyDown);
  }, [app]);
  return children;
}

/** Persian and Russian keyboards write a letter of their own with this key. */
const isPaste = ({ key, code, ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent) =>
  ctrlKey !== metaKey && !shiftKey && !altKey && (/^[a-z]$/i.test(key) ? key.toLowerCase() === "v" : code === "KeyV");

const isWriting = (target: EventTarget | null) =>
  isTextField(target) || (target instanceof HTMLElement && target.isContentEditable);

/** A remote's centre key is "Select" or "Enter", and a browser has neither tick a box. */
const isSelect = ({ key, target, ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent) =>
  !(ctrlKey || metaKey || shiftKey || altKey) && (key === "Select" || (key === "Enter" && isTickBox(target)));

const isTickBox = (target: EventTarget | null) => target instanceof HTMLInputElement && target.type === "checkbox";

/** What is no button by itself listens to Enter. */
function activate(target: EventTarget | null) {
  if (!(target instanceof HTMLElement)) return;
  const isUnused = isTickBox(target) || target.dispatchEvent(new KeyboardEvent("keydown", enter));
  if (isUnused) target.click();
}

const enter = { key: "Enter", bubbles: true, cancelable: true };
