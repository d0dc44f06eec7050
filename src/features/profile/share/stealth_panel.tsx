import AddIcon from "@mui/icons-material/AddRounded";
import InfoIcon from "@mui/icons-material/InfoOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import TextField from "@mui/material/TextField";
import Typography from "@mui/material/Typography";
import { useMemo, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { PasswordField } from "../widget/passwords/password_field.tsx";
import { DisguiseStep } from "./disguise_step.tsx";
import { isJsonText } from "./qr_text.ts";
import type { ShareResult } from "./share_maker.ts";
import { type Choice, ShareStep } from "./share_step.tsx";
import type { StealthOptions } from "./stealth_options.ts";

interface Props {
  options: StealthOptions;
  onChange: (change: Partial<StealthOptions>) => void;
  lengths: ShareResult["lengths"];
  /** What can be locked; none for a link or an encrypted text. */
  config: string | undefined;
  /** Whether people can read the text as long as it isn't locked. */
  isReadable: boolean;
  note?: string | undefined;
}

/** Lets the user choose how a text is locked, disguised and opened. */
export function StealthPanel({ options, onChange, lengths, config, isReadable, note }: Props) {
  return (
    <Box sx={{ display: "grid", gridTemplateColumns: "minmax(0, 1fr)", gap: 1 }}>
      {note && (
        <Typography variant="bodyMedium" sx={{ display: "flex", gap: 1, pb: 1 }}>
          <InfoIcon fontSize="small" />
          {note}
        </Typography>
      )}
      {config !== undefined && <LockStep options={options} onChange={onChange} config={config} />}
      <DisguiseStep options={options} onChange={onChange} lengths={lengths} />
      <OpenStep options={options} onChange={onChange} isReadable={isReadable} />
    </Box>
  );
}

type StepProps = Pick<Props, "options" | "onChange">;

function LockStep({ options, onChange, config }: StepProps & { config: string }) {
  const { protection, share } = useTranslations().pages.profiles;
  const t = share.mode;
  const isJson = useMemo(() => isJsonText(config), [config]);
  const [wantsPassword, setWantsPassword] = useState(options.lockPassword !== "");
  const choices: Choice<StealthOptions["lock"]>[] = [
    { value: "none", label: t.lockNone, hint: t.lockNoneHint },
    ...(isJson ? [{ value: "fields", label: t.lockFields, hint: t.lockFieldsHint } as const] : []),
    { value: "whole", label: t.lockWhole, hint: t.lockWholeHint },
  ];
  return (
    <ShareStep
      title={t.lockStep}
      hint={t.lockStepHint}
      choices={choices}
      chosen={options.lock}
      onChoose={(lock) => onChange({ lock })}
    >
      {options.lock !== "none" &&
        (wantsPassword ? (
          <PasswordField
            autoFocus
            label={protection.decryptionPassword}
            helperText={protection.decryptionPasswordHint}
            value={options.lockPassword}
            onChange={(lockPassword) => onChange({ lockPassword })}
          />
        ) : (
          <Button startIcon={<AddIcon />} onClick={() => setWantsPassword(true)} sx={{ justifySelf: "start" }}>
            {t.addDecryptionPassword}
          </Button>
        ))}
    </ShareStep>
  );
}

function OpenStep({ options, onChange, isReadable }: StepProps & { isReadable: boolean }) {
  const t = useTranslations().pages.profiles.share.mode;
  const { opening, method, lock } = options;
  const plainHint = isReadable && lock === "none" ? t.openNoneReadableHint : t.openNoneHint;
  const choices: Choice<StealthOptions["opening"]>[] = [
    { value: "none", label: t.openNone, hint: method ? t.openNoneDisguisedHint : plainHint },
    { value: "device", label: t.openDevice, hint: t.openDeviceHint },
    { value: "password", label: t.openPassword, hint: t.openPasswordHint },
  ];
  return (
    <ShareStep
      title={t.openStep}
      hint={t.openStepHint}
      choices={choices}
      chosen={opening}
      onChoose={(opening) => onChange({ opening })}
    >
      {opening === "device" && (
        <TextField
          size="small"
          label={t.deviceId}
          helperText={t.openDeviceHint}
          value={options.deviceId}
          onChange={({ target }) => onChange({ deviceId: target.value })}
          autoComplete="off"
          slotProps={{ htmlInput: { dir: "ltr", autoCapitalize: "none", autoCorrect: "off", spellCheck: false } }}
        />
      )}
      {opening === "password" && (
        <PasswordField
          label={t.openPassword}
          helperText={t.openPasswordHint}
          value={options.openPassword}
          onChange={(openPassword) => onChange({ openPassword })}
        />
      )}
    </ShareStep>
  );
}
