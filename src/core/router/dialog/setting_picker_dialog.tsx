/*
 * Lets the user pick one option from a list. A pick is the answer and closes the dialog at once,
 * so there is no OK button, and Cancel answers undefined.
 */
import Button from "@mui/material/Button";
import type { ReactNode } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { RadioList } from "../../widget/lists/radio_list.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export interface SettingPickerProps<T> {
  readonly title: string;
  readonly options: readonly T[];
  readonly selected: T;
  readonly getLabel: (option: T) => string;
  readonly onReset: () => void;
  /** Returns a small picture to show before an option's label. */
  readonly getSecondary?: ((option: T) => ReactNode) | undefined;
}

type Props<T> = SettingPickerProps<T> & { close: Close<T> };

export default function SettingPickerDialog<T>(props: Props<T>) {
  const { title, options, selected, getLabel, onReset, getSecondary, close } = props;
  const { common } = useTranslations();
  // Reset also answers undefined, so the caller can't tell it from Cancel by the result. The
  // actual change has to happen in onReset, which runs before the dialog closes.
  const reset = () => {
    onReset();
    close();
  };
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button onClick={reset}>{common.reset}</Button>
          <Button onClick={() => close()}>{common.cancel}</Button>
        </>
      }
    >
      <RadioList options={options} selected={selected} label={getLabel} picture={getSecondary} onPick={close} />
    </AlertDialog>
  );
}
