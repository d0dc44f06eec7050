import WifiOffIcon from "@mui/icons-material/WifiOffRounded";
import Box from "@mui/material/Box";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { lanAddressProvider } from "../../common/data/lan_address.ts";
import { QrCode } from "../../common/widget/qr_code.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { makeProxySecret } from "../../settings/notifier/proxy_secret.ts";
import { socksLink, telegramLink } from "../model/proxy_links.ts";
import { OffCover } from "./off_cover.tsx";
import { ProxyDialogFrame } from "./proxy_dialog_frame.tsx";
import { ProxyFields } from "./proxy_fields.tsx";

const name = "LAN only";
const qrSize = 208;

interface Props {
  header?: ReactNode;
  close: () => void;
}

/** For other devices on the local network, whose proxy this one is. */
export function LanSharingQrDialog({ header, close }: Props) {
  const { localProxy, qrCode } = useTranslations().dialogs;
  const app = useContainer();
  const host = useWatch(lanAddressProvider, ({ value }) => value);
  const port = useWatch(ConfigOptions.lanSharingPort);
  const secret = useWatch(ConfigOptions.lanSharingPassword);
  const [isOn, storeOn] = usePreference(ConfigOptions.allowConnectionFromLan);
  const address = host ? { host, port, secret } : undefined;
  const links = address && { socks: socksLink(address, name), telegram: telegramLink(address) };
  return (
    <ProxyDialogFrame header={header} links={links} showsCopy={isOn} close={close}>
      <OffCover isOn={isOn} turnOn={() => storeOn(true)} label={localProxy.turnOnSharing}>
        <Box sx={{ display: "grid", justifyItems: "center", gap: 1.25 }}>
          {links ? (
            <QrCode text={`#profile-title: ${name}\n${links.socks}`} size={qrSize} />
          ) : (
            <QrPlaceholder isWaiting={host === undefined} />
          )}
          <Typography variant="bodyMedium" align="center">
            {qrCode.lanLine}
          </Typography>
        </Box>
        <ProxyFields
          addressLabel={qrCode.ip}
          address={host === null ? "127.0.0.1" : host}
          port={ConfigOptions.lanSharingPort}
          secret={secret}
          setPassword={() => void makeProxySecret(app)}
        />
      </OffCover>
    </ProxyDialogFrame>
  );
}

function QrPlaceholder({ isWaiting }: { isWaiting: boolean }) {
  const { noLocalNetwork } = useTranslations().dialogs.qrCode;
  return (
    <Box sx={placeholder}>
      {isWaiting ? (
        <CircularProgress />
      ) : (
        <>
          <WifiOffIcon sx={{ fontSize: 44 }} />
          <Typography variant="titleSmall">{noLocalNetwork}</Typography>
        </>
      )}
    </Box>
  );
}

const placeholder = {
  display: "grid",
  placeContent: "center",
  justifyItems: "center",
  gap: 1.25,
  width: qrSize,
  minHeight: qrSize,
  p: 2,
  borderRadius: 4,
  bgcolor: "surfaceContainerHighest",
  textAlign: "center",
};
