import HideIcon from "@mui/icons-material/VisibilityOffRounded";
import ShowIcon from "@mui/icons-material/VisibilityRounded";
import IconButton from "@mui/material/IconButton";
import InputAdornment from "@mui/material/InputAdornment";
import TextField, { type TextFieldProps } from "@mui/material/TextField";
import Tooltip from "@mui/material/Tooltip";
import { type ReactNode, useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";

type FieldProps =
  "label" | "placeholder" | "helperText" | "size" | "disabled" | "autoComplete" | "autoFocus" | "inputRef";

interface Props extends Pick<TextFieldProps, FieldProps> {
  value: string;
  onChange: (password: string) => void;
  error?: string | undefined;
  icon?: ReactNode;
}

/** Hidden until the user wants to see it. */
export function PasswordField({ onChange, error, icon, ...field }: Props) {
  const { protection } = useTranslations().pages.profiles;
  const [isShown, setShown] = useState(false);
  return (
    <TextField
      fullWidth
      size="small"
      type={isShown ? "text" : "password"}
      label={protection.password}
      onChange={(event) => onChange(event.target.value)}
      error={!!error}
      helperText={error}
      autoComplete="off"
      slotProps={{
        htmlInput: { dir: "auto", autoCapitalize: "none", autoCorrect: "off", spellCheck: false },
        input: {
          startAdornment: icon && <InputAdornment position="start">{icon}</InputAdornment>,
          endAdornment: (
            <Tooltip title={isShown ? protection.hidePassword : protection.showPassword}>
              <IconButton edge="end" onClick={() => setShown(!isShown)}>
                {isShown ? <HideIcon /> : <ShowIcon />}
              </IconButton>
            </Tooltip>
          ),
        },
      }}
      {...field}
    />
  );
}
