import LockIcon from "@mui/icons-material/LockOutlined";
import MailIcon from "@mui/icons-material/MailOutlineRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import InputAdornment from "@mui/material/InputAdornment";
import TextField from "@mui/material/TextField";
import Typography from "@mui/material/Typography";
import { type FormEvent, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { GateScaffold } from "../../../core/widget/gate_scaffold.tsx";
import { PasswordField } from "../../profile/widget/passwords/password_field.tsx";
import { larkfellTexts } from "../model/larkfell_texts.ts";
import { loginNotifierProvider } from "../notifier/login_notifier.ts";
import { ErrorBox } from "../widget/error_box.tsx";

const texts = larkfellTexts.login;

export default function LoginPage() {
  const t = useTranslations();
  const login = useWatch(loginNotifierProvider);
  const notifier = useWatch(loginNotifierProvider.notifier);
  const [email, setEmail] = useState("");
  const [password, setPassword] = useState("");
  const isBusy = login.kind === "loading";
  const submit = (event: FormEvent) => {
    event.preventDefault();
    notifier.submit(email, password);
  };
  return (
    <GateScaffold title={texts.title} subtitle={texts.subtitle.replace(" /", "\u00a0/")}>
      <Box component="form" noValidate onSubmit={submit} sx={form}>
        <TextField
          type="email"
          label={texts.email}
          placeholder={t.dialogs.crashReport.email}
          value={email}
          onChange={({ target }) => setEmail(target.value)}
          disabled={isBusy}
          autoComplete="username"
          slotProps={{
            htmlInput: { dir: "ltr", enterKeyHint: "next" },
            input: {
              startAdornment: (
                <InputAdornment position="start">
                  <MailIcon />
                </InputAdornment>
              ),
            },
          }}
        />
        <PasswordField
          size="medium"
          icon={<LockIcon />}
          label={texts.password}
          placeholder={t.pages.profiles.protection.password}
          value={password}
          onChange={setPassword}
          disabled={isBusy}
          autoComplete="current-password"
        />
        {login.kind === "error" && <ErrorBox error={login.error} />}
        <Button type="submit" variant="contained" size="large" disabled={isBusy}>
          {isBusy ? <CircularProgress size={24} /> : texts.submit}
        </Button>
      </Box>
      <Typography variant="bodySmall" color="textSecondary" align="center" sx={{ pt: 3, whiteSpace: "pre-line" }}>
        {texts.noAccount}
      </Typography>
    </GateScaffold>
  );
}

/** Addresses and passwords read from left to right, but begin where the page's lines do. */
const form = { display: "grid", gap: 2, "& input": { textAlign: "left" } };
