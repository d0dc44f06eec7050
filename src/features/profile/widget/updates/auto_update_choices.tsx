import Box from "@mui/material/Box";
import Collapse from "@mui/material/Collapse";
import Slider from "@mui/material/Slider";
import Stack from "@mui/material/Stack";
import Typography from "@mui/material/Typography";
import { useId } from "react";
import type { Translations } from "../../../../core/localization/translations.ts";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { SettingRow } from "../../../../core/widget/lists/setting_row.tsx";

interface Props {
  isDisabled: boolean;
  onDisable: (isDisabled: boolean) => void;
  /** The user's choice; 0 leaves it to the subscription. */
  hours: number | undefined;
  /** What holds as long as the user has not chosen. */
  defaultHours?: number;
  onHours: (hours: number) => void;
}

/** Whether and how often a subscription is updated by itself. */
export function AutoUpdateChoices({ isDisabled, onDisable, hours, defaultHours = 0, onHours }: Props) {
  const t = useTranslations();
  const label = useId();
  const texts = t.pages.profileDetails.form;
  const value = hours ?? defaultHours;
  const text = intervalText(t, hours ?? 0);
  return (
    <div>
      <SettingRow kind="switch" title={texts.disableAutoUpdate} checked={isDisabled} onChange={onDisable} />
      <Collapse in={!isDisabled}>
        <Stack direction="row" sx={{ justifyContent: "space-between", gap: 2, px: 2, pt: 1 }}>
          <Typography id={label}>{texts.autoUpdateInterval}</Typography>
          <Typography color="primary">{text}</Typography>
        </Stack>
        <Box sx={{ px: 2.5, pt: 6 /* room for the number above the thumb */ }}>
          <Slider
            aria-labelledby={label}
            getAriaValueText={() => text}
            valueLabelDisplay="auto"
            valueLabelFormat={`${hours ?? 0}`}
            value={value}
            max={Math.max(value, 96)}
            onChange={(_, next) => onHours(next)}
          />
        </Box>
      </Collapse>
    </div>
  );
}

/** Whole hours, as days and hours. */
function intervalText({ common }: Translations, hours: number): string {
  const { day, hour } = common.interval;
  if (hours === 0) return common.auto;
  return [day({ n: Math.trunc(hours / 24) }), hour({ n: hours % 24 })].filter(Boolean).join(" ");
}
