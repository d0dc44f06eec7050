import Button from "@mui/material/Button";
import Stack from "@mui/material/Stack";
import TextField from "@mui/material/TextField";
import { type FormEvent, type KeyboardEvent, useRef, useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import type { Credentials } from "../../credentials/link_credentials.ts";
import { PasswordField } from "./password_field.tsx";

interface Props {
  title: string;
  message: string;
  initialUsername?: string | undefined;
  error?: string | undefined;
  close: Close<Credentials>;
}

/** Answers the user name and the password as they were typed. */
export default function CredentialsDialog({ title, message, initialUsername, error, close }: Props) {
  const { common, pages } = useTranslations();
  const passwordField = useRef<HTMLInputElement>(null);
  const [username, setUsername] = useState(initialUsername ?? "");
  const [password, setPassword] = useState("");
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (username) close({ username, password });
  };
  const goOn = (event: KeyboardEvent) => {
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    event.preventDefault();
    passwordField.current?.focus();
  };
  return (
    <form onSubmit={submit} style={{ display: "contents" }}>
      <AlertDialog
        title={title}
        actions={
          <>
            <Button onClick={() => close()}>{common.cancel}</Button>
            <Button type="submit">{common.ok}</Button>
          </>
        }
      >
        {message}
        <Stack sx={{ gap: 2, pt: 3 }}>
          <TextField
            fullWidth
            size="small"
            label={pages.profiles.credentials.username}
            value={username}
            onChange={(event) => setUsername(event.target.value)}
            onKeyDown={goOn}
            autoFocus={initialUsername === undefined}
            autoComplete="username"
            slotProps={{
              htmlInput: {
                dir: "auto",
                autoCapitalize: "none",
                autoCorrect: "off",
                spellCheck: false,
                enterKeyHint: "next",
              },
            }}
          />
          <PasswordField
            value={password}
            onChange={setPassword}
            error={error}
            autoFocus={initialUsername !== undefined}
            autoComplete="current-password"
            inputRef={passwordField}
          />
        </Stack>
      </AlertDialog>
    </form>
  );
}
