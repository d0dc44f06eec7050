import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import type { PreferencesEntry } from "../../../core/preferences/preferences_entry.ts";
import type { Preference, PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SettingRow, type SettingRowProps } from "../../../core/widget/lists/setting_row.tsx";

interface Props<T> extends SettingRowProps {
  preference: Preference<T>;
  /** Offered while the user types; the preference's own when left out. */
  suggestions?: readonly T[];
  /** Only something else empties the preference. */
  isRequired?: boolean;
  /** The dialog has a button that copies the text. */
  canCopy?: boolean;
  /** How the row shows the text; as it is when left out. */
  present?: (text: string) => ReactNode;
}

/** A row for a preference that is written as text: an address, a number, a range. */
export function InputPreferenceWidget<T>(props: Props<T>) {
  const { preference, suggestions, isRequired, canCopy, present = (text) => text, ...row } = props;
  const { common } = useTranslations();
  const dialogs = useWatch(dialogNotifierProvider);
  const exporter = useWatch(jsonExporterProvider);
  const notifier = useWatch(preference.notifier);
  const { entry, possibleValues } = notifier;
  const text = textOf(entry, useWatch(preference));

  const edit = async () => {
    let isToCopy = false;
    const copyButton = {
      label: common.addToClipboard,
      onTap: () => {
        isToCopy = true;
      },
    };
    const offered = (suggestions ?? possibleValues).map((value) => textOf(entry, value));
    const answer = await dialogs.showSettingInput({
      title: row.title,
      value: text,
      validator: (next) => read(notifier, next) !== null && !(isRequired && next.trim() === ""),
      possibleValues: offered.length > 0 ? offered : undefined,
      digitsOnly: typeof entry.defaultValue === "number",
      onReset: isRequired ? undefined : () => notifier.reset(),
      optionalAction: canCopy ? copyButton : undefined,
    });
    if (answer === undefined) return;
    if (isToCopy) exporter.copy(entry.key, answer);
    if (answer === text) return; // else a mere default would count as chosen
    const value = read(notifier, answer);
    if (value !== null) notifier.update(value);
  };
  return <SettingRow kind="input" value={present(text)} onClick={edit} {...row} />;
}

const textOf = <T,>({ form }: PreferencesEntry<T>, value: T) => String(form.format(value));

/** None for what the preference doesn't take. */
function read<T>(notifier: PreferencesNotifier<T>, text: string): T | null {
  const { form, defaultValue } = notifier.entry;
  try {
    const value = form.parse(typeof defaultValue === "number" ? Number.parseInt(text, 10) : text.trim());
    return notifier.accepts(value) ? value : null;
  } catch {
    return null;
  }
}
