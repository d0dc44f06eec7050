/*
 * Draws a switch row with a help button that unfolds a list of explanations below it. The switch
 * is controlled by the caller through `value` and `onChanged`, while the row itself remembers
 * whether the help is open. The two don't affect each other: reading the help changes no setting.
 */
import HelpIcon from "@mui/icons-material/HelpOutlineRounded";
import OpenHelpIcon from "@mui/icons-material/HelpRounded";
import Box from "@mui/material/Box";
import Collapse from "@mui/material/Collapse";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import { type ReactNode, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";

/**
 * The text of a bullet is also its React key, so no two bullets of a row may read the same.
 */
interface Props {
  title: string;
  subtitle: string;
  /** What it does, for those who ask. */
  bullets: readonly (readonly [icon: ReactNode, text: string])[];
  value: boolean;
  /**
   * Gets the wanted value; the switch moves once the caller passes it back as `value`.
   */
  onChanged: (value: boolean) => void;
}

export function PickSwitch({ title, subtitle, bullets, value, onChanged }: Props) {
  const { quickHelp } = useTranslations().dialogs.keepTop;
  // Closed at first, and forgotten when the row is unmounted. The button's icon, colour and
  // `aria-expanded` follow it, as does the fold below.
  const [isHelpOpen, setHelpOpen] = useState(false);
  return (
    <div>
      <SettingRow
        kind="switch"
        title={title}
        subtitle={subtitle}
        buttons={[
          <IconButton
            key="help"
            aria-label={`${title}: ${quickHelp}`}
            aria-expanded={isHelpOpen}
            color={isHelpOpen ? "primary" : undefined}
            onClick={() => setHelpOpen(!isHelpOpen)}
          >
            {isHelpOpen ? <OpenHelpIcon /> : <HelpIcon />}
          </IconButton>,
        ]}
        checked={value}
        onChange={onChanged}
      />
      <Collapse in={isHelpOpen}>
        <Box sx={{ display: "grid", gap: 1, px: 2, pb: 2 }}>
          {bullets.map(([icon, text]) => (
            <Typography key={text} variant="bodySmall" component="div" sx={{ display: "flex", gap: 1 }}>
              {icon}
              {text}
            </Typography>
          ))}
        </Box>
      </Collapse>
    </div>
  );
}
