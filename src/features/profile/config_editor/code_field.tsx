import TextField from "@mui/material/TextField";

interface Props {
  label: string;
  value: string;
  error?: string | undefined;
  onChange: (text: string) => void;
  isMultiline?: boolean;
  minRows?: number;
  inputMode?: "text" | "decimal";
}

/** A field for what a machine reads: from left to right in every language, and just as it was typed. */
export function CodeField({ label, value, error, onChange, isMultiline, minRows, inputMode }: Props) {
  return (
    <TextField
      fullWidth
      size="small"
      label={label}
      value={value}
      onChange={({ target }) => onChange(target.value)}
      error={error !== undefined}
      helperText={error}
      multiline={isMultiline}
      minRows={minRows}
      autoComplete="off"
      slotProps={{
        htmlInput: {
          dir: "ltr",
          inputMode,
          autoCapitalize: "none",
          autoCorrect: "off",
          spellCheck: false,
          style: { textAlign: "left", ...(isMultiline && { fontFamily: "monospace" }) },
        },
      }}
    />
  );
}
