import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { flagByTitle } from "../../../core/widget/country_flag.tsx";
import type { SettingRowProps } from "../../../core/widget/lists/setting_row.tsx";
import { ChoiceRow } from "./choice_row.tsx";

interface Props<T> extends SettingRowProps {
  preference: Preference<T>;
  choices: readonly T[];
  present: (choice: T) => string;
  pickerTitle?: string;
  /** The stored value when left out. */
  selected?: T;
  /** Shows the flag of the country whose code ends the presented choice. */
  showFlag?: boolean;
  /** Gets what the user picked, which is then not stored. */
  onChanged?: (choice: T) => void;
}

/** A row for a preference that is one of several values. */
export function ChoicePreferenceWidget<T>({ preference, showFlag, onChanged, ...row }: Props<T>) {
  const stored = useWatch(preference);
  const notifier = useWatch(preference.notifier);
  return (
    <ChoiceRow
      selected={stored}
      pictureOf={showFlag ? (choice) => flagByTitle(row.present(choice)) : undefined}
      onPick={onChanged ?? ((choice) => notifier.update(choice))}
      onReset={() => notifier.reset()}
      {...row}
    />
  );
}
