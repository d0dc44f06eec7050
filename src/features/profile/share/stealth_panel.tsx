import AddIcon from "@mui/icons-material/AddRounded";
import InfoIcon from "@mui/icons-material/InfoOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import TextField from "@mui/material/TextField";
import Typography from "@mui/material/Typography";
import { type ReactNode, useMemo, useState } from "react";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { DropdownChip } from "../../../core/widget/dropdown_chip.tsx";
import { FoldingRow } from "../../../core/widget/folding_row.tsx";
import { OptionRow } from "../../../core/widget/option_row.tsx";
import { PasswordField } from "../widget/password_field.tsx";
import { isJsonText } from "./qr_text.ts";
import type { ShareResult } from "./share_maker.ts";
import { type Carriers, type Disguise, disguiseLangs, disguises, type StealthOptions } from "./stealth_options.ts";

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
export function StealthPanel({ note, config, ...props }: Props) {
  return (
    <Box sx={{ display: "grid", gap: 1 }}>
      {note && (
        <Typography variant="bodyMedium" sx={{ display: "flex", gap: 1, pb: 1 }}>
          <InfoIcon fontSize="small" />
          {note}
        </Typography>
      )}
      {config !== undefined && <LockStep {...props} config={config} />}
      <DisguiseStep {...props} />
      <OpenStep {...props} />
    </Box>
  );
}

type StepProps = Omit<Props, "note" | "config">;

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
    <Step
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
    </Step>
  );
}

function DisguiseStep({ options, onChange, lengths }: StepProps) {
  const { protection, share } = useTranslations().pages.profiles;
  const t = share.mode;
  const { method, lang } = options;
  const choices = [undefined, ...disguises].map((value) => ({
    value,
    label: value ? t.methodNames[value] : t.disguiseNone,
    hint: [value ? t.methodHints[value] : t.disguiseNoneHint, measure(value, method, lengths, t)].join("\n"),
  }));
  const langNames = { en: protection.english, fa: protection.persian, ru: t.langRu, zh: t.langZh };
  return (
    <Step
      title={t.disguiseStep}
      hint={t.disguiseStepHint}
      choices={choices}
      chosen={method}
      onChoose={(method) => onChange({ method })}
    >
      {method && method !== "compressed" && (
        <Box>
          <DropdownChip
            label={t.langTitle}
            value={lang}
            choices={disguiseLangs}
            nameOf={(lang) => langNames[lang]}
            onPick={(lang) => onChange({ lang })}
          />
        </Box>
      )}
      <CarrierFields options={options} onChange={onChange} />
    </Step>
  );
}

/** The ordinary text around what is hidden. */
function CarrierFields({ options: { method, carriers }, onChange }: Pick<Props, "options" | "onChange">) {
  const t = useTranslations().pages.profiles.share.mode;
  const field = (name: keyof Carriers, label: string, hint?: string) => (
    <TextField
      multiline
      size="small"
      label={label}
      helperText={hint}
      value={carriers[name]}
      onChange={({ target }) => onChange({ carriers: { ...carriers, [name]: target.value } })}
      slotProps={{ htmlInput: { dir: "auto" } }}
    />
  );
  switch (method) {
    case "mini":
      return (
        <>
          {field("mini.before", t.miniBefore)}
          {field("mini.after", t.miniAfter, t.miniHint)}
        </>
      );
    case "zwc":
      return field("zwc", t.carrierTitle, t.carrierZwcHint);
    case "stealth":
      return field("stealth", t.carrierTitle, t.carrierStealthHint);
    default:
      return null;
  }
}

function OpenStep({ options, onChange, isReadable }: StepProps) {
  const t = useTranslations().pages.profiles.share.mode;
  const { opening, method, lock } = options;
  const plainHint = isReadable && lock === "none" ? t.openNoneReadableHint : t.openNoneHint;
  const choices: Choice<StealthOptions["opening"]>[] = [
    { value: "none", label: t.openNone, hint: method ? t.openNoneDisguisedHint : plainHint },
    { value: "device", label: t.openDevice, hint: t.openDeviceHint },
    { value: "password", label: t.openPassword, hint: t.openPasswordHint },
  ];
  return (
    <Step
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
          value={options.deviceId}
          onChange={({ target }) => onChange({ deviceId: target.value })}
          autoComplete="off"
          slotProps={{ htmlInput: { dir: "ltr", autoCapitalize: "none", autoCorrect: "off", spellCheck: false } }}
        />
      )}
      {opening === "password" && (
        <PasswordField
          label={t.openPassword}
          value={options.openPassword}
          onChange={(openPassword) => onChange({ openPassword })}
        />
      )}
    </Step>
  );
}

interface Choice<T> {
  readonly value: T;
  readonly label: string;
  readonly hint: string;
}

interface ChoiceProps<T> {
  title: string;
  hint: string;
  choices: readonly Choice<T>[];
  chosen: T;
  onChoose: (value: T) => void;
  /** What the chosen one needs. */
  children: ReactNode;
}

function Step<T>({ title, hint, choices, chosen, onChoose, children }: ChoiceProps<T>) {
  const value = choices.find((choice) => choice.value === chosen)?.label;
  return (
    <Box sx={{ borderRadius: 4, bgcolor: "surfaceContainerHighest" }}>
      <FoldingRow
        title={
          <Box component="span" sx={heading}>
            {title}
            <Box component="span" sx={{ color: "primary.main" }}>
              {value}
            </Box>
          </Box>
        }
        subtitle={hint}
      >
        {(fold) => (
          <Box role="radiogroup" aria-label={title}>
            {choices.map(({ value, label, hint }) => (
              <OptionRow
                key={label}
                kind="radio"
                label={label}
                detail={hint}
                checked={value === chosen}
                onClick={() => {
                  onChoose(value);
                  fold();
                }}
              />
            ))}
          </Box>
        )}
      </FoldingRow>
      <Box sx={{ display: "grid", gap: 2, px: 2, pb: 2, "&:empty": { display: "none" } }}>{children}</Box>
    </Box>
  );
}

const heading = { display: "flex", flexWrap: "wrap", justifyContent: "space-between", columnGap: 2 };

/** How long the text gets by a disguise, or why it isn't worth it. */
function measure(
  disguise: Disguise | undefined,
  chosen: Disguise | undefined,
  lengths: ShareResult["lengths"],
  t: Translations["pages"]["profiles"]["share"]["mode"],
): string | undefined {
  const length = lengths.get(disguise);
  if (length === undefined) {
    const isCompared = disguises.some((other) => other !== chosen && lengths.has(other));
    return isCompared ? t.tooLongForMethod : undefined;
  }
  const plain = lengths.get(undefined) ?? Number.POSITIVE_INFINITY;
  const chars = t.chars({ n: length });
  return disguise === "compressed" && length >= plain ? `${chars} · ${t.noGain}` : chars;
}
