import type { ReactNode } from "react";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SettingRow, type SettingRowProps } from "../../../core/widget/lists/setting_row.tsx";

interface Props<T> extends SettingRowProps {
  selected: T;
  choices: readonly T[];
  present: (choice: T) => string;
  /** The row's title when left out. */
  pickerTitle?: string;
  /** Stands beside the choice, on the row as in the dialog. */
  pictureOf?: ((choice: T) => ReactNode) | undefined;
  onPick: (choice: T) => void;
  onReset: () => void;
}

/** A row that opens the list of its choices. */
export function ChoiceRow<T>(props: Props<T>) {
  const { selected, choices, present, pickerTitle, pictureOf, onPick, onReset, ...row } = props;
  const dialogs = useWatch(dialogNotifierProvider);
  const pick = async () => {
    const choice = await dialogs.showSettingPicker({
      title: pickerTitle ?? row.title,
      options: choices,
      selected,
      getLabel: present,
      getSecondary: pictureOf,
      onReset,
    });
    if (choice !== undefined) onPick(choice);
  };
  return <SettingRow kind="choice" value={present(selected)} picture={pictureOf?.(selected)} onClick={pick} {...row} />;
}
