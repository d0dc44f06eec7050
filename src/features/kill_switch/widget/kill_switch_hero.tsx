import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import Switch from "@mui/material/Switch";
import Typography from "@mui/material/Typography";
import { useId } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { setKillSwitchWith } from "../notifier/set_kill_switch.ts";
import { KillSwitchIcon } from "./kill_switch_icon.tsx";

/** The switch itself, which can't be overlooked. */
export function KillSwitchHero() {
  const t = useTranslations().pages.killSwitch;
  const app = useContainer();
  const isOn = useWatch(ConfigOptions.killSwitch);
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  const [whileOn, whileOff] = hasCustomRouting ? [t.tipCustomRouting, ""] : [t.heroOn, t.heroOff];
  const promise = isOn ? whileOn : whileOff;
  const { start } = useMutation(); // asks once, however often it is tapped
  const id = useId();
  return (
    <ButtonBase
      role="switch"
      aria-checked={isOn}
      aria-label={t.title}
      aria-describedby={id}
      onClick={() => start(() => setKillSwitchWith(app, !isOn))}
      sx={{ ...box, ...(isOn && alarmed) }}
    >
      <KillSwitchIcon on={isOn} size={36} />
      <Box id={id} sx={{ flexGrow: 1, minWidth: 0 }}>
        <Typography variant="labelLarge" component="div" sx={{ color: isOn ? "error.main" : "onSurfaceVariant" }}>
          {isOn ? t.on : t.off}
        </Typography>
        <AnimatedSwitch id={promise} duration={300} align="center start">
          <Typography variant="titleMedium" component="div">
            {promise}
          </Typography>
        </AnimatedSwitch>
      </Box>
      <Switch checked={isOn} color="alarm" inert />
    </ButtonBase>
  );
}

const box = {
  gap: 2.5,
  width: "100%",
  mt: 1,
  p: 2.5,
  borderRadius: 6,
  textAlign: "start",
  bgcolor: "surfaceContainerHigh",
  border: `1px solid ${color.outlineVariant}`,
  transition: "background-color 380ms, border-color 380ms",
};
const alarmed = { bgcolor: tint(color.error, 14), borderColor: tint(color.error, 45) };
