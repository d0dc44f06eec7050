/*
 * Lets the user choose one of several options and hands the choice to `close`. Picking from the
 * list answers at once, so there is no OK button and no state for a pending choice. Reset answers
 * with `defaultOption` in the same way, while Cancel calls `close` without a value.
 */
import Button from "@mui/material/Button";
import { useTranslations } from "../../localization/use_translations.ts";
import { RadioList } from "../../widget/lists/radio_list.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export interface SettingRadioProps<T> {
  readonly title: string;
  readonly options: readonly T[];
  /**
   * Marks the current choice in the list. Cancel does not return it, so a caller that gets
   * undefined has to keep its own value.
   */
  readonly selected: T;
  /** The "Reset" button closes the dialog with this option. */
  readonly defaultOption: T;
  /** The labels are keyed by `String(option)`. An option without a label shows that key. */
  readonly labels: Readonly<Record<string, string>>;
}

type Props<T> = SettingRadioProps<T> & { close: Close<T> };

export default function SettingRadioDialog<T>({ title, options, selected, defaultOption, labels, close }: Props<T>) {
  const { common } = useTranslations();
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button onClick={() => close(defaultOption)}>{common.reset}</Button>
          <Button onClick={() => close()}>{common.cancel}</Button>
        </>
      }
    >
      <RadioList
        options={options}
        selected={selected}
        label={(option) => labels[String(option)] ?? String(option)}
        onPick={close}
      />
    </AlertDialog>
  );
}
