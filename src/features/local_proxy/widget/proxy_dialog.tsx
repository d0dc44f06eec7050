import ToggleButton from "@mui/material/ToggleButton";
import ToggleButtonGroup from "@mui/material/ToggleButtonGroup";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { LanSharingQrDialog } from "./lan_sharing_qr_dialog.tsx";
import { LocalProxyDialog } from "./local_proxy_dialog.tsx";

interface Props {
  /** Whether it comes by itself, because the user has picked the proxy mode. */
  onPick?: boolean;
  startsOnOtherDevices?: boolean;
  close: Close<void>;
}

/** How to use the proxy that the core offers, on this device and on others. */
export default function ProxyDialog({ onPick = false, startsOnOtherDevices = false, close }: Props) {
  const { localProxy } = useTranslations().dialogs;
  const mode = useWatch(ConfigOptions.serviceModeInUse);
  const [isForOthers, setForOthers] = useState(startsOnOtherDevices);
  if (mode === "tun" || mode === "router") return <LanSharingQrDialog close={() => close()} />;
  const header = (
    <ToggleButtonGroup
      exclusive
      fullWidth
      value={isForOthers}
      sx={{ "&& > *": { px: 0.5, fontSize: "min(0.875rem, 24px)" } }}
      onChange={(_, chosen: boolean | null) => chosen !== null && setForOthers(chosen)}
    >
      <ToggleButton value={false}>{localProxy.thisDevice}</ToggleButton>
      <ToggleButton value>{localProxy.otherDevices}</ToggleButton>
    </ToggleButtonGroup>
  );
  const Side = isForOthers ? LanSharingQrDialog : LocalProxyDialog;
  return <Side header={header} onPick={onPick} close={() => close()} />;
}
