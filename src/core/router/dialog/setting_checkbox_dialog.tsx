/*
 * Lets the user tick several options and answers with the ticked ones. Changes stay in local state
 * until Done, so Cancel discards them and answers undefined. Done with nothing ticked answers an
 * empty list, which callers must tell apart from that.
 */
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { OptionRow } from "../../widget/lists/option_row.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export interface SettingCheckboxProps<T extends string> {
  readonly title: string;
  readonly options: readonly T[];
  readonly ticked: readonly T[];
  /** An option without a label shows its name. */
  readonly labels: Readonly<Partial<Record<T, string>>>;
}

type Props<T extends string> = SettingCheckboxProps<T> & { close: Close<readonly T[]> };

export default function SettingCheckboxDialog<T extends string>({ title, options, labels, close, ...props }: Props<T>) {
  const { common } = useTranslations();
  const [ticked, setTicked] = useState(props.ticked);
  // Builds a new array each time, as the props' list is read-only and React needs a new reference
  // to render. The result follows the order of ticking, not of options: unticking and reticking
  // "tls" in tls, http gives http, tls.
  const toggle = (option: T) =>
    setTicked(ticked.includes(option) ? ticked.filter((other) => other !== option) : [...ticked, option]);
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button onClick={() => close(ticked)}>{common.done}</Button>
        </>
      }
    >
      {options.map((option) => (
        <OptionRow
          key={option}
          kind="checkbox"
          label={labels[option] ?? option}
          checked={ticked.includes(option)}
          onClick={() => toggle(option)}
        />
      ))}
    </AlertDialog>
  );
}
