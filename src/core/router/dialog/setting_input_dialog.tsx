import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { latinDigits } from "../../utils/latin_digits.ts";
import { AlertDialog } from "../../widget/alert_dialog.tsx";
import { CustomTextFormField } from "../../widget/custom_text_form_field.tsx";
import type { Close } from "../overlays.ts";
import { SuggestionField } from "./suggestion_field.tsx";
import { useNextKey } from "./use_next_key.ts";

export interface SettingInputProps<T> {
  readonly title: string;
  readonly value: T;
  /** None for a text that it can't read. */
  readonly parser?: ((text: string) => T | null) | undefined;
  readonly validator?: ((text: string) => boolean) | undefined;
  /** The value's text form stands in where it gives none. */
  readonly valueFormatter?: (value: T) => string | null;
  /** Offered to pick from while the user types. */
  readonly possibleValues?: readonly T[] | undefined;
  readonly onReset?: () => void;
  /** One more button; after it the text that stands in the field is the answer. */
  readonly optionalAction?: { readonly label: string; readonly onTap: () => void };
  readonly digitsOnly?: boolean;
}

type Props<T> = SettingInputProps<T> & { close: Close<T> };

export default function SettingInputDialog<T>(props: Props<T>) {
  const { title, value, parser, validator, possibleValues, onReset, optionalAction, digitsOnly, close } = props;
  const { common } = useTranslations();
  const [text, setText] = useState(() => props.valueFormatter?.(value) ?? String(value));
  const [isInvalid, setInvalid] = useState(false);
  const next = useNextKey();

  const change = (changed: string) => {
    setText(changed);
    setInvalid(false);
  };
  const asAnswer = () => (typeof value === "string" ? (text as T) : undefined);
  const submit = () => {
    if (validator && !validator(text)) setInvalid(true);
    else close(parser ? (parser(text) ?? undefined) : asAnswer());
  };
  const field = { value: text, onChange: change, error: isInvalid ? common.invalidValue : undefined, autoFocus: true };
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          {optionalAction && (
            <Button
              onClick={() => {
                optionalAction.onTap();
                close(asAnswer());
              }}
            >
              {optionalAction.label}
            </Button>
          )}
          {onReset && (
            <Button
              onClick={() => {
                onReset();
                close();
              }}
            >
              {common.reset}
            </Button>
          )}
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button ref={next.target} onClick={submit}>
            {common.ok}
          </Button>
        </>
      }
    >
      <Box onKeyDown={next.onKeyDown}>
        {possibleValues ? (
          <SuggestionField {...field} name={title} suggestions={possibleValues.map(String)} />
        ) : (
          <CustomTextFormField
            {...field}
            hint={title}
            filter={digitsOnly ? onlyDigits : undefined}
            inputMode={digitsOnly ? "numeric" : undefined}
          />
        )}
      </Box>
    </AlertDialog>
  );
}

const onlyDigits = (text: string) => latinDigits(text).replace(/\D/g, "");
