/*
 * Asks for one text and closes with the checked result, or with nothing on Cancel. The answer and
 * its problem are derived again on each render from the typed text, so OK acts on the same values
 * that the field shows. The next key moves from the field to OK, where a further press is needed
 * to submit.
 */
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { withValidDigits } from "../../utils/text/latin_digits.ts";
import { CustomTextFormField } from "../../widget/inputs/custom_text_form_field.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";
import { useNextKey } from "./use_next_key.ts";

export interface SettingTextProps {
  readonly title: string;
  readonly value?: string;
  /** Returns a translated error message, or null if the text is valid. */
  readonly validator?: ((text: string) => string | null) | undefined;
}

type Props = SettingTextProps & { close: Close<string> };

/** Asks for a text and returns it trimmed, because touch keyboards leave spaces behind. */
export default function SettingTextDialog({ title, value = "", validator, close }: Props) {
  const { common, pages } = useTranslations();
  const [text, setText] = useState(value);
  // Holds back the error until OK is pressed once with a problem. From then on the message follows
  // the typing and goes away as soon as the text is valid.
  const [wasSubmitted, setSubmitted] = useState(false);
  const next = useNextKey();
  // The callback accepts a candidate if there is no validator or if it returns null.
  const answer = withValidDigits(text.trim(), (typed) => !validator?.(typed));
  // An empty answer gets its own message here, even if the validator would accept it.
  const problem = answer ? validator?.(answer) : pages.settings.routing.routeRule.rule.canNotBeEmpty;
  return (
    <AlertDialog
      actions={
        <>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button ref={next.target} onClick={() => (problem ? setSubmitted(true) : close(answer))}>
            {common.ok}
          </Button>
        </>
      }
    >
      <Box onKeyDown={next.onKeyDown}>
        <CustomTextFormField
          label={title}
          value={text}
          onChange={setText}
          error={wasSubmitted ? problem : undefined}
          autoCorrect={!validator}
          autoFocus
        />
      </Box>
    </AlertDialog>
  );
}
