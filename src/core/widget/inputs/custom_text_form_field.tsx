import TextField from "@mui/material/TextField";
import { useState } from "react";
import { textDirection } from "../text/text_direction.ts";

interface Props {
  /** The text, when the caller keeps it. */
  value?: string;
  initialValue?: string;
  onChange?: (text: string) => void;
  /** What is wrong with the text, in the user's language; shown as soon as the text was changed. */
  validator?: (text: string) => string | null;
  /** The same, when the caller tells. */
  error?: string | null;
  /** What is kept of the text that is typed or pasted. */
  filter?: (text: string) => string;
  label?: string;
  hint?: string;
  lines?: number;
  /** Off for what isn't prose, such as addresses and secrets: no keyboard should change or capitalise them. */
  autoCorrect?: boolean;
  autoFocus?: boolean;
  /** Which keys a touch keyboard shows. */
  inputMode?: "text" | "numeric";
}

/** A field for text in any language: it reads in the direction of what stands in it. */
export function CustomTextFormField({
  value,
  initialValue = "",
  onChange,
  validator,
  error,
  filter = (text) => text,
  label,
  hint,
  lines = 1,
  autoCorrect = true,
  autoFocus,
  inputMode,
}: Props) {
  const [text, setText] = useState(initialValue);
  const [isTouched, setTouched] = useState(false);
  const shown = value ?? text;
  const problem = error ?? (isTouched ? validator?.(shown) : null);
  return (
    <TextField
      fullWidth
      size="small"
      label={label}
      placeholder={hint}
      value={shown}
      onChange={(event) => {
        const next = filter(event.target.value);
        setText(next);
        setTouched(true);
        onChange?.(next);
      }}
      error={!!problem}
      helperText={problem}
      autoFocus={autoFocus}
      multiline={lines > 1}
      rows={lines > 1 ? lines : undefined}
      slotProps={{
        htmlInput: {
          dir: textDirection(shown),
          inputMode,
          autoCapitalize: autoCorrect ? "sentences" : "none",
          autoCorrect: autoCorrect ? "on" : "off",
          spellCheck: autoCorrect,
          enterKeyHint: "next",
        },
      }}
      sx={{ "& ::placeholder": { typography: "bodySmall" } }}
    />
  );
}
