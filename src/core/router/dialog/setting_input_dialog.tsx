/*
 * Edits one value as text and answers with it converted back to the value's type. The raw text
 * lives in state; each render derives from it the answer with valid digits, which OK checks with
 * the validator and then hands to the parser. Cancel and Reset close without a value.
 */
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { onlyDigits, withValidDigits } from "../../utils/text/latin_digits.ts";
import { CustomTextFormField } from "../../widget/inputs/custom_text_form_field.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";
import { SuggestionField } from "./suggestion_field.tsx";
import { useNextKey } from "./use_next_key.ts";

export interface SettingInputProps<T> {
  readonly title: string;
  readonly value: T;
  /** Converts the text to a value, or returns null if it can't. */
  readonly parser?: ((text: string) => T | null) | undefined;
  /**
   * Runs during rendering as well as on OK, so it should be quick and free of side effects.
   */
  readonly validator?: ((text: string) => boolean) | undefined;
  /** Formats the value for the field. Without it, or if it returns null, `String(value)` is shown. */
  readonly valueFormatter?: (value: T) => string | null;
  /** These values are suggested while the user types. */
  readonly possibleValues?: readonly T[] | undefined;
  readonly onReset?: () => void;
  /** An extra button. It runs `onTap` and closes the dialog, with the field's text if the value is a string. */
  readonly optionalAction?: { readonly label: string; readonly onTap: () => void };
  readonly digitsOnly?: boolean;
}

type Props<T> = SettingInputProps<T> & { close: Close<T> };

export default function SettingInputDialog<T>(props: Props<T>) {
  const { title, value, parser, validator, possibleValues, onReset, optionalAction, digitsOnly, close } = props;
  const { common } = useTranslations();
  // The value is formatted once, so later props don't overwrite what the user types. An empty
  // string from the formatter is kept; only null or undefined falls back.
  const [text, setText] = useState(() => props.valueFormatter?.(value) ?? String(value));
  const [isInvalid, setInvalid] = useState(false);
  // Links the key handler around the field to the OK button: Tab in the field leads straight to
  // OK, past the buttons before it.
  const next = useNextKey();

  const change = (changed: string) => {
    setText(changed);
    setInvalid(false);
  };
  const isValid = (typed: string) => !validator || validator(typed);
  // The field keeps the text as typed, while this is what gets checked and returned: "٥-۱۰" in a
  // range field is answered as "5-10".
  const answer = withValidDigits(text, isValid);
  // Text can stand for the value only if that is a string; other types need a parser for OK to
  // return something.
  const asAnswer = () => (typeof value === "string" ? (answer as T) : undefined);
  const submit = () => {
    // A refused text keeps the dialog open with an error until the next change. A parser's null
    // closes it with undefined, just like Cancel, so text that should show an error must fail the
    // validator.
    if (!isValid(answer)) setInvalid(true);
    else close(parser ? (parser(answer) ?? undefined) : asAnswer());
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
                // onReset does the resetting itself; closing without a value leaves the caller
                // nothing to store over it.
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
            autoCorrect={false}
            filter={digitsOnly ? onlyDigits : undefined}
            inputMode={digitsOnly ? "numeric" : undefined}
          />
        )}
      </Box>
    </AlertDialog>
  );
}
