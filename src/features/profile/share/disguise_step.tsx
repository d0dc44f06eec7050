/*
 * Lets the user choose how a shared text is disguised, and shows for each choice how long the text
 * would get. The component keeps no state: the options come in as props, and each change goes out
 * through `onChange` as a partial update. Depending on the method, a choice of language and fields
 * for the surrounding text appear below.
 */
import Box from "@mui/material/Box";
import TextField from "@mui/material/TextField";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { DropdownChip } from "../../../core/widget/inputs/dropdown_chip.tsx";
import type { ShareResult } from "./share_maker.ts";
import { ShareStep } from "./share_step.tsx";
import { type Carriers, type Disguise, disguiseLangs, disguises, type StealthOptions } from "./stealth_options.ts";

interface Props {
  options: StealthOptions;
  /**
   * Partial only at the top level: a nested object such as `carriers` has to be handed over whole.
   */
  onChange: (change: Partial<StealthOptions>) => void;
  /**
   * Keyed by disguise, with undefined for the plain text. A missing key means that there is no
   * length to show.
   */
  lengths: ShareResult["lengths"];
}

export function DisguiseStep({ options, onChange, lengths }: Props) {
  const { protection, share } = useTranslations().pages.profiles;
  const t = share.mode;
  const { method, lang } = options;
  // The leading undefined is the choice of no disguise. Each hint has two lines, a description and
  // the outcome of `measure`.
  const choices = [undefined, ...disguises].map((value) => ({
    value,
    label: value ? t.methodNames[value] : t.disguiseNone,
    hint: `${value ? t.methodHints[value] : t.disguiseNoneHint}\n${measure(value, method, lengths, t)}`,
  }));
  const langNames = { en: protection.english, fa: protection.persian, ru: t.langRu, zh: t.langZh };
  // The language is offered for each method but `compressed`, and not without a method.
  return (
    <ShareStep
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
    </ShareStep>
  );
}

/** The ordinary text around what is hidden. */
function CarrierFields({ options: { method, carriers }, onChange }: Omit<Props, "lengths">) {
  const t = useTranslations().pages.profiles.share.mode;
  // Spreads the current texts first, since the update would otherwise lose those of the other
  // fields.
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
  // `mini` takes text before and after, `zwc` and `stealth` take one text, and the rest take none.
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

/** How long the text gets by a disguise, or why it isn't worth it. */
function measure(
  disguise: Disguise | undefined,
  chosen: Disguise | undefined,
  lengths: ShareResult["lengths"],
  t: Translations["pages"]["profiles"]["share"]["mode"],
): string {
  const length = lengths.get(disguise);
  if (length === undefined) {
    // A length for some disguise besides the chosen one shows that the others were compared, so a
    // gap means too long. With `mini` chosen and only its own length present, `zwc` gets no
    // remark; once `stealth` has a length too, `zwc` counts as too long.
    const isCompared = disguises.some((other) => other !== chosen && lengths.has(other));
    return isCompared ? t.tooLongForMethod : "";
  }
  // Without a plain length nothing can be called a loss. Otherwise compressing 100 characters into
  // 100 or more earns the remark that it gains nothing.
  const plain = lengths.get(undefined) ?? Number.POSITIVE_INFINITY;
  const chars = t.chars({ n: length });
  return disguise === "compressed" && length >= plain ? `${chars} · ${t.noGain}` : chars;
}
