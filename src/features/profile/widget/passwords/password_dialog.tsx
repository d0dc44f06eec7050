import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { type FormEvent, useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import { PasswordField } from "./password_field.tsx";

interface Props {
  message: string;
  error?: string | undefined;
  close: Close<string>;
}

/** Answers the password as it was typed. */
export default function PasswordDialog({ message, error, close }: Props) {
  const { common } = useTranslations();
  const [password, setPassword] = useState("");
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (password) close(password);
  };
  return (
    <form onSubmit={submit} style={{ display: "contents" }}>
      <AlertDialog
        actions={
          <>
            <Button onClick={() => close()}>{common.cancel}</Button>
            <Button type="submit" disabled={!password}>
              {common.ok}
            </Button>
          </>
        }
      >
        {message}
        <Box sx={{ pt: 3 }}>
          <PasswordField value={password} onChange={setPassword} error={error} autoFocus />
        </Box>
      </AlertDialog>
    </form>
  );
}
