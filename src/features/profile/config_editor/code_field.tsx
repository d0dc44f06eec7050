import TextField from "@mui/material/TextField";

interface Props {
  label: string;
  value: string;
  error?: string | undefined;
  onChange: (text: string) => void;
  /** Whether the user may begin new lines. Pasted ones stay in any case: keys and certificates need theirs. */
  isMultiline?: boolean;
  minRows?: number;
  inputMode?: "text" | "decimal";
}

/** A field for what a machine reads: from left to right in every language, and just as it was typed. */
export function CodeField({ label, value, error, onChange, isMultiline = false, minRows, inputMode }: Props) {
  return (
    <TextField
      fullWidth
      multiline
      size="small"
      label={label}
      value={value}
      onChange={({ target }) => onChange(isMultiline ? target.value : target.value.replace(/\n+$/, ""))}
      onKeyDown={(event) => !isMultiline && event.key === "Enter" && event.preventDefault()}
      error={error !== undefined}
      helperText={error}
      minRows={minRows}
      autoComplete="off"
      slotProps={{
        htmlInput: {
          dir: "ltr",
          inputMode,
          enterKeyHint: isMultiline ? "enter" : "next",
          autoCapitalize: "none",
          autoCorrect: "off",
          spellCheck: false,
          style: { textAlign: "left", overflowWrap: "anywhere", ...(isMultiline && { fontFamily: "monospace" }) },
        },
      }}
    />
  );
}
