import { defaultKeymap, history, historyKeymap } from "@codemirror/commands";
import { Transaction } from "@codemirror/state";
import { EditorView, keymap } from "@codemirror/view";
import Box from "@mui/material/Box";
import { useEffect, useRef } from "react";
import { directions, moveFocus } from "../../../core/widget/focus/arrow_keys.ts";

interface Props {
  label: string;
  /** Replaces what is there whenever another object comes. */
  shown: { readonly text: string };
  onTyped: (read: () => string) => void;
}

/** A plain field would lay out a large document anew with every key. */
export default function TextView({ label, shown, onTyped }: Props) {
  const place = useRef<HTMLDivElement>(null);
  const view = useRef<EditorView>(undefined);
  const placed = useRef<Props["shown"]>(undefined);
  useEffect(() => {
    const typed = EditorView.updateListener.of(({ docChanged, transactions, view }) => {
      const isTyped = docChanged && transactions.some((part) => part.annotation(Transaction.userEvent));
      if (isTyped) onTyped(() => view.state.doc.toString());
    });
    const attributes = EditorView.contentAttributes.of({ "aria-label": label, tabindex: "0", "data-selectable": "" });
    const extensions = [leaving, history(), keys, look, attributes, typed];
    const doc = view.current?.state.doc; // the page may have been hidden meanwhile
    view.current = new EditorView({ parent: place.current as HTMLElement, doc, extensions });
    return () => view.current?.destroy();
  }, [label, onTyped]);
  useEffect(() => {
    if (placed.current === shown) return;
    placed.current = shown;
    const length = view.current?.state.doc.length ?? 0;
    view.current?.dispatch({
      changes: { from: 0, to: length, insert: shown.text },
      annotations: Transaction.addToHistory.of(length > 0), // undo never leads back to before the first text
    });
  }, [shown]);
  return <Box ref={place} sx={{ flex: "1 1 0", minHeight: 0, display: "grid" }} />;
}

/** A remote control's arrow key leaves the text where the caret can't follow it, as it does any field. */
const leaving = EditorView.domEventHandlers({
  keydown({ key, repeat, shiftKey }, view) {
    const direction = directions[key];
    if (!direction || repeat || shiftKey) return false;
    const { main } = view.state.selection;
    const isForward = direction === "down" || direction === "right";
    const isVertical = direction === "up" || direction === "down";
    const next = isVertical ? view.moveVertically(main, isForward) : view.moveByChar(main, isForward);
    return main.empty && next.head === main.head && moveFocus(direction, false);
  },
});
const keys = keymap.of([...defaultKeymap, ...historyKeymap]);
const look = [
  EditorView.lineWrapping,
  EditorView.theme({
    "&": { minHeight: "0", fontSize: "1rem" },
    "&.cm-focused": { outline: "none" },
    ".cm-scroller": { fontFamily: "monospace" },
    ".cm-content": { caretColor: "currentColor", overflowWrap: "anywhere" },
  }),
];
