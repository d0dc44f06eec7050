import CheckIcon from "@mui/icons-material/CheckRounded";
import CloseIcon from "@mui/icons-material/CloseRounded";
import LockOpenIcon from "@mui/icons-material/LockOpenRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import TextField from "@mui/material/TextField";
import { type FormEvent, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { onlyDigits } from "../../../core/utils/text/latin_digits.ts";

interface Props {
  label: string;
  initialText: string;
  /** What is wrong with the text, in the user's language. */
  validator: (text: string) => string | null;
  /** A secret takes any characters and stands apart by its type, a number only digits. */
  kind: "secret" | "number";
  onSave: (text: string) => void;
  onCancel: () => void;
  extraAction?: { readonly label: string; readonly onTap: () => void } | undefined;
}

/** Edits a value in the place where it stood. */
export function FieldEditor({ label, initialText, validator, kind, onSave, onCancel, extraAction }: Props) {
  const { common } = useTranslations();
  const [text, setText] = useState(initialText);
  const error = validator(text.trim());
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!error) onSave(text.trim());
  };
  return (
    <Box component="form" noValidate onSubmit={submit} sx={{ display: "grid", gap: 1, pt: 1 }}>
      <TextField
        fullWidth
        autoFocus
        label={label}
        value={text}
        onChange={({ target }) => setText(kind === "number" ? onlyDigits(target.value) : target.value)}
        error={!!error}
        helperText={error}
        autoComplete="off"
        slotProps={{
          inputLabel: { shrink: true },
          htmlInput: {
            dir: "ltr",
            inputMode: kind === "number" ? "numeric" : "text",
            autoCapitalize: "none",
            autoCorrect: "off",
            spellCheck: false,
            enterKeyHint: "done",
          },
          input: {
            sx: { pr: 0.5, "& input": { textAlign: "left" }, ...(kind === "secret" && { fontFamily: "monospace" }) },
            endAdornment: (
              <>
                <IconButton aria-label={common.cancel} onClick={onCancel}>
                  <CloseIcon />
                </IconButton>
                <IconButton type="submit" color="primary" aria-label={common.save} disabled={!!error}>
                  <CheckIcon />
                </IconButton>
              </>
            ),
          },
        }}
      />
      {extraAction && (
        <Button color="error" startIcon={<LockOpenIcon />} onClick={extraAction.onTap} sx={{ justifySelf: "end" }}>
          {extraAction.label}
        </Button>
      )}
    </Box>
  );
}
