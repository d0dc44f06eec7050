import Typography from "@mui/material/Typography";
import { useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { appSeen } from "../../../core/widget/motion/ambient_motion.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { setKillSwitchWith } from "../notifier/set_kill_switch.ts";
import { KillSwitchIcon } from "./kill_switch_icon.tsx";

/** In the quick settings while it is on, or when the user wants it there. */
export function KillSwitchQuickRow() {
  const t = useTranslations().pages.killSwitch;
  const app = useContainer();
  const isOn = useWatch(ConfigOptions.killSwitch);
  const { start } = useMutation();
  const isWanted = useWatch(ConfigOptions.killSwitchInQuickSettings);
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  if (!isOn && !isWanted) return null;
  return (
    <SettingRow
      kind="switch"
      switchColor="alarm"
      icon={<KillSwitchIcon on={isOn} size={24} />}
      title={t.title}
      subtitle={isOn ? <Tips /> : hasCustomRouting ? t.off : t.subtitle}
      checked={isOn}
      onChange={(isOn) => start(() => setKillSwitchWith(app, isOn))}
    />
  );
}

/** What the kill switch does, one after another. */
function Tips() {
  const t = useTranslations().pages.killSwitch;
  const mustHold = useWatch(ConfigOptions.killSwitchHold);
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  const hold = mustHold ? [t.tipHold] : [];
  const tips = hasCustomRouting ? [t.tipCustomRouting, ...hold] : [t.tipBlocks, ...hold, t.tipStrict];
  const [turn, setTurn] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => appSeen.value && setTurn((turn) => turn + 1), 5000);
    return () => clearInterval(timer);
  }, []);
  const tip = tips[turn % tips.length] ?? "";
  return (
    <AnimatedSwitch id={tip} align="center start">
      <Typography variant="inherit" color="error" component="div">
        {tip}
      </Typography>
    </AnimatedSwitch>
  );
}
