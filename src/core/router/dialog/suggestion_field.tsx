import Autocomplete from "@mui/material/Autocomplete";
import type { PopperProps } from "@mui/material/Popper";
import TextField from "@mui/material/TextField";
import { type ReactNode, useState } from "react";
import { latinDigits } from "../../utils/text/latin_digits.ts";

interface Props {
  name: string;
  value: string;
  onChange: (text: string) => void;
  suggestions: readonly string[];
  error?: string | undefined;
  autoFocus?: boolean;
}

/** A field for addresses and the like, with known values to pick from. */
export function SuggestionField({ name, value, onChange, suggestions, error, autoFocus }: Props) {
  const [isOpen, setOpen] = useState(false);
  // Neither typing nor leaving the field changes the dialog's height: its buttons would move under the finger.
  const height = `min(${Math.min(suggestions.length + 1, 4.5) * 48 + 8}px, 30vh)`;
  return (
    <Autocomplete
      freeSolo
      forcePopupIcon
      disableClearable
      options={suggestionsFor(value, suggestions)}
      filterOptions={(options) => options}
      inputValue={value}
      onInputChange={(_, text, reason) => reason !== "reset" && onChange(latinDigits(text))}
      open={isOpen}
      onOpen={() => setOpen(true)}
      onClose={(_, reason) => reason !== "blur" && setOpen(false)}
      slots={{ popper: InPlace }}
      slotProps={{ listbox: { dir: "ltr", style: { height } } }}
      renderInput={({ slotProps, ...params }) => (
        <TextField
          {...params}
          size="small"
          autoFocus={autoFocus}
          error={!!error}
          helperText={error}
          slotProps={{
            ...slotProps,
            htmlInput: {
              ...slotProps.htmlInput,
              "aria-label": name,
              dir: "ltr",
              autoCapitalize: "none",
              autoCorrect: "off",
              spellCheck: false,
            },
          }}
        />
      )}
    />
  );
}

/** The list takes room below the field, and no more width. A floating one would cover the dialog's buttons. */
const InPlace = ({ open, children }: PopperProps) =>
  open && <div style={{ contain: "inline-size" }}>{children as ReactNode}</div>;

/** Returns the values that contain the text. If fewer than two do, it returns the text and all other values. */
function suggestionsFor(text: string, values: readonly string[]): readonly string[] {
  const matches = values.filter((value) => value.toLowerCase().includes(text.toLowerCase()));
  return matches.length >= 2 ? matches : [text, ...values.filter((value) => value !== text)];
}
