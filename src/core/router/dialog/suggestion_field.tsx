import Autocomplete from "@mui/material/Autocomplete";
import TextField from "@mui/material/TextField";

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
  return (
    <Autocomplete
      freeSolo
      forcePopupIcon
      disableClearable
      options={suggestionsFor(value, suggestions)}
      filterOptions={(options) => options}
      inputValue={value}
      onInputChange={(_, text, reason) => reason !== "reset" && onChange(text)}
      slotProps={{ listbox: { dir: "ltr" } }}
      renderInput={({ slotProps, ...params }) => (
        <TextField
          {...params}
          size="small"
          autoFocus={autoFocus}
          error={!!error}
          helperText={error}
          slotProps={{
            ...slotProps,
            htmlInput: { ...slotProps.htmlInput, "aria-label": name, dir: "ltr", autoCorrect: "off" },
          }}
        />
      )}
    />
  );
}

/** Returns the values that contain the text. If fewer than two do, it returns the text and all other values. */
function suggestionsFor(text: string, values: readonly string[]): readonly string[] {
  const matches = values.filter((value) => value.toLowerCase().includes(text.toLowerCase()));
  return matches.length >= 2 ? matches : [text, ...values.filter((value) => value !== text)];
}
