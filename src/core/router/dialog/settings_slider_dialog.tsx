/*
 * Lets the user choose a whole number with a slider, and shows its label above while the thumb
 * moves. The number stays a draft in local state until OK passes it to `close`. Cancel and Reset
 * both close without a number, but Reset calls `onReset` first.
 */
import Button from "@mui/material/Button";
import Slider from "@mui/material/Slider";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export interface SettingsSliderProps {
  readonly title: string;
  /** A whole number from 1 to 60. */
  readonly value: number;
  readonly getLabel: (value: number) => string;
  readonly onReset: () => void;
}

type Props = SettingsSliderProps & { close: Close<number> };

/**
 * The incoming `value` stays inside `props`, because the state below uses that name for the draft.
 */
export default function SettingsSliderDialog({ title, getLabel, onReset, close, ...props }: Props) {
  const { common } = useTranslations();
  // Only the first render reads `props.value`, so a later change of it does not move the thumb.
  const [value, setValue] = useState(props.value);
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
          <Button onClick={() => close(value)}>{common.ok}</Button>
        </>
      }
    >
      <Typography variant="titleLarge" color="textPrimary" sx={{ pb: 3, textAlign: "center" }}>
        {getLabel(value)}
      </Typography>
      <Slider
        aria-label={title}
        getAriaValueText={getLabel}
        value={value}
        min={1}
        max={60}
        onChange={(_, next) => setValue(next)}
        slotProps={{ input: { autoFocus: true } }}
      />
    </AlertDialog>
  );
}
