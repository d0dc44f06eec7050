import HideIcon from "@mui/icons-material/VisibilityOffRounded";
import ShowIcon from "@mui/icons-material/VisibilityRounded";
import IconButton from "@mui/material/IconButton";
import TextField from "@mui/material/TextField";
import Tooltip from "@mui/material/Tooltip";
import { type Ref, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";

interface Props {
  value: string;
  onChange: (password: string) => void;
  error?: string | undefined;
  /** What a password manager may fill in. */
  autoComplete?: string;
  autoFocus?: boolean;
  inputRef?: Ref<HTMLInputElement>;
}

/** Hidden until the user wants to see it. */
export function PasswordField({ value, onChange, error, autoComplete = "off", autoFocus, inputRef }: Props) {
  const { protection } = useTranslations().pages.profiles;
  const [isShown, setShown] = useState(false);
  return (
    <TextField
      fullWidth
      size="small"
      type={isShown ? "text" : "password"}
      label={protection.password}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      error={!!error}
      helperText={error}
      autoFocus={autoFocus}
      autoComplete={autoComplete}
      inputRef={inputRef}
      slotProps={{
        htmlInput: { dir: "auto", autoCapitalize: "none", autoCorrect: "off", spellCheck: false },
        input: {
          endAdornment: (
            <Tooltip title={isShown ? protection.hidePassword : protection.showPassword}>
              <IconButton edge="end" onClick={() => setShown(!isShown)}>
                {isShown ? <HideIcon /> : <ShowIcon />}
              </IconButton>
            </Tooltip>
          ),
        },
      }}
    />
  );
}
