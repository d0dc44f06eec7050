import Box from "@mui/material/Box";
import ToggleButton from "@mui/material/ToggleButton";
import ToggleButtonGroup from "@mui/material/ToggleButtonGroup";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** Whether the device's traffic goes through the VPN or a local proxy; the kill switch needs the VPN. */
export function ServiceModeChoice() {
  const t = useTranslations();
  const option = useWatch(ConfigOptions.serviceMode.notifier);
  const mode = useWatch(ConfigOptions.serviceModeInUse);
  const isLocked = useWatch(ConfigOptions.killSwitch);
  return (
    <Box sx={{ display: "grid", justifyItems: "center", gap: 1, p: 2 }}>
      <ToggleButtonGroup
        exclusive
        value={mode}
        onChange={(_, chosen: ServiceMode | null) => chosen && option.update(chosen)}
        aria-label={t.pages.settings.inbound.serviceMode}
      >
        {ServiceMode.choices.map((choice) => (
          <ToggleButton key={choice} value={choice} disabled={isLocked && choice === "proxy"}>
            {ServiceMode.presentShort(choice, t)}
          </ToggleButton>
        ))}
      </ToggleButtonGroup>
      {isLocked && (
        <Typography variant="bodyMedium" color="textSecondary" align="center">
          {t.pages.killSwitch.modeLocked}
        </Typography>
      )}
    </Box>
  );
}
