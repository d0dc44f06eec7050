import InputAdornment from "@mui/material/InputAdornment";
import TextField from "@mui/material/TextField";
import type { ReactNode } from "react";
import { textDirection } from "../text/text_direction.ts";

interface Props {
  icon: ReactNode;
  hint: string;
  value: string;
  onChange: (text: string) => void;
  inputMode?: "url";
  disabled?: boolean;
  autoFocus?: boolean;
}

/** For names and addresses, which no keyboard should correct. */
export function SearchField({ icon, hint, value, onChange, inputMode, disabled, autoFocus }: Props) {
  return (
    <TextField
      fullWidth
      size="small"
      placeholder={hint}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      disabled={disabled}
      autoFocus={autoFocus}
      slotProps={{
        input: { startAdornment: <InputAdornment position="start">{icon}</InputAdornment> },
        htmlInput: {
          "aria-label": hint,
          dir: textDirection(value),
          inputMode,
          enterKeyHint: "search",
          autoCapitalize: "none",
          autoCorrect: "off",
          spellCheck: false,
        },
      }}
      sx={{ "& input": { textOverflow: "ellipsis" } }}
    />
  );
}
