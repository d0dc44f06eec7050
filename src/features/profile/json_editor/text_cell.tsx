import ButtonBase from "@mui/material/ButtonBase";
import { useLayoutEffect, useRef, useState } from "react";

interface Props {
  label: string;
  text: string;
  /** Begins as an empty field that has the focus. */
  isNew?: boolean;
  isHit?: boolean;
  /** In characters of the user's text size. */
  widest: number;
  onChanged: (text: string) => void;
}

/** A text that becomes a field when it is tapped, until the focus leaves it. */
export function TextCell({ label, text, isNew = false, isHit = false, widest, onChanged }: Props) {
  const [draft, setDraft] = useState(isNew ? "" : undefined);
  const button = useRef<HTMLButtonElement>(null);
  const isSubmitted = useRef(false);
  useLayoutEffect(() => {
    if (draft === undefined && isSubmitted.current) button.current?.focus();
    isSubmitted.current = false;
  }, [draft]);

  if (draft === undefined) {
    return (
      <ButtonBase
        ref={button}
        className={`cell ${isHit ? "hit" : ""} ${text ? "" : "blank"}`}
        aria-label={`${label}: ${text}`}
        onClick={() => setDraft(text)}
      >
        {text}
      </ButtonBase>
    );
  }
  return (
    // Not an input: that would drop the line breaks of a key or certificate.
    <textarea
      className="field"
      rows={1}
      aria-label={label}
      value={draft}
      // biome-ignore lint/a11y/noAutofocus: it stands where the user has just tapped
      autoFocus
      autoCapitalize="none"
      autoComplete="off"
      autoCorrect="off"
      spellCheck={false}
      enterKeyHint="done"
      style={{ width: `${Math.min(Math.max(draft.length + 2, 3), widest)}ch` }}
      onFocus={({ target }) => target.setSelectionRange(text.length, text.length)}
      onChange={({ target }) => setDraft(target.value)}
      onKeyDown={(event) => {
        if (!/^(Enter|Escape)$/.test(event.key) || event.nativeEvent.isComposing) return;
        event.preventDefault(); // or the key would also press what gets the focus next
        event.stopPropagation(); // or it would close the editor, too
        isSubmitted.current = true;
        event.currentTarget.blur();
      }}
      onBlur={() => {
        if (draft !== text || isNew) onChanged(draft.trim());
        setTimeout(() => setDraft(undefined)); // a field that goes too early keeps the focus from where it is going
      }}
    />
  );
}
