import ShareIcon from "@mui/icons-material/ShareRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ConfigOptions } from "../data/config_options.ts";
import { SwitchPreferenceWidget } from "./switch_preference_widget.tsx";

/** The one switch for sharing the connection on the local network, wherever it is shown. */
export function LanSharingPreferenceWidget({ showIcon }: { showIcon: boolean }) {
  const { inbound } = useTranslations().pages.settings;
  return (
    <SwitchPreferenceWidget
      icon={showIcon && <ShareIcon />}
      title={inbound.connectionSharing}
      subtitle={inbound.lanSharing}
      preference={ConfigOptions.allowConnectionFromLan}
    />
  );
}
