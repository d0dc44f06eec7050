import QrCodeIcon from "@mui/icons-material/QrCodeRounded";
import ShareIcon from "@mui/icons-material/ShareRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { ConfigOptions } from "../data/config_options.ts";

/** The one switch for sharing the connection on the local network, wherever it is shown. */
export function LanSharingPreferenceWidget({ showIcon }: { showIcon: boolean }) {
  const { inbound } = useTranslations().pages.settings;
  const dialogs = useWatch(dialogNotifierProvider);
  return (
    <SwitchPreferenceWidget
      icon={showIcon && <ShareIcon />}
      title={inbound.connectionSharing}
      subtitle={inbound.lanSharing}
      preference={ConfigOptions.allowConnectionFromLan}
      buttons={[
        <Tooltip key="qr" title={inbound.qrCode}>
          <IconButton onClick={() => void dialogs.showLanSharingQr()}>
            <QrCodeIcon />
          </IconButton>
        </Tooltip>,
      ]}
    />
  );
}
