import HandIcon from "@mui/icons-material/PanToolOutlined";
import ButtonBase from "@mui/material/ButtonBase";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color } from "../../../core/theme/css_colors.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

/** In the proxy mode, apps have to be told to use the proxy. */
export function LocalProxyHint() {
  const { localProxy } = useTranslations().dialogs;
  const dialogs = useWatch(dialogNotifierProvider);
  const isNeeded = useWatch(ConfigOptions.serviceModeInUse, (mode) => mode === "proxy");
  return (
    isNeeded && (
      <ButtonBase
        aria-label={localProxy.hint}
        title={localProxy.hint}
        onClick={() => void dialogs.showLocalProxy()}
        sx={tab}
      >
        <HandIcon sx={{ fontSize: 13 }} />
        {localProxy.manual}
      </ButtonBase>
    )
  );
}

const tab = {
  minWidth: 0,
  minHeight: 26,
  gap: 0.5,
  px: 1.5,
  py: 0.25,
  borderRadius: "13px 13px 0 0",
  typography: "labelLarge",
  backgroundColor: `color-mix(in srgb, ${color.error} 16%, ${color.surface})`,
  color: color.error,
  "&::after": { content: '""', position: "absolute", inset: "-22px 0 0" }, // 48 for the finger
};
