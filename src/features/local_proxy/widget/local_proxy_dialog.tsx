import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { OptionRow } from "../../../core/widget/lists/option_row.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { socksLink, telegramLink } from "../model/proxy_links.ts";
import { OffCover } from "./off_cover.tsx";
import { ProxyDialogFrame } from "./proxy_dialog_frame.tsx";
import { ProxyFields } from "./proxy_fields.tsx";

interface Props {
  header: ReactNode;
  onPick: boolean;
  close: () => void;
}

/** For other apps on this device. */
export function LocalProxyDialog({ header, onPick, close }: Props) {
  const { dialogs, pages } = useTranslations();
  const { localProxy } = dialogs;
  const [isOn, storeOn] = usePreference(ConfigOptions.enableMixedPort);
  const port = useWatch(ConfigOptions.mixedPort);
  const stored = useWatch(ConfigOptions.lanSharingPassword);
  const [asksForSecret, storeAsksForSecret] = usePreference(ConfigOptions.localProxyAuth);
  const secret = asksForSecret ? stored : "";
  const address = { host: "127.0.0.1", port, secret };
  return (
    <ProxyDialogFrame
      header={header}
      links={{ socks: socksLink(address, "Localhost only"), telegram: telegramLink(address) }}
      showsCopy={isOn}
      footer={onPick && <DontShowAgain />}
      close={close}
    >
      <OffCover isOn={isOn} turnOn={() => storeOn(true)} label={pages.settings.routing.ipv6RouteTurnOn}>
        <Steps texts={localProxy.steps} />
        <ProxyFields
          addressLabel={localProxy.server}
          address={address.host}
          port={ConfigOptions.mixedPort}
          secret={secret}
          setPassword={() => void storeAsksForSecret(true)}
          removePassword={() => void storeAsksForSecret(false)}
        />
      </OffCover>
    </ProxyDialogFrame>
  );
}

function Steps({ texts }: { texts: readonly string[] }) {
  return (
    <Box component="ol" sx={{ display: "grid", gap: 1, m: 0, p: 0, listStyle: "none" }}>
      {texts.map((text, index) => (
        <Box key={text} component="li" sx={{ display: "flex", gap: 1.25 }}>
          <Typography variant="labelMedium" component="span" aria-hidden sx={number}>
            {index + 1}
          </Typography>
          <Typography variant="bodyMedium">{text}</Typography>
        </Box>
      ))}
    </Box>
  );
}

const number = {
  ...disc("1.8em"),
  backgroundColor: tint(color.primary, 14),
  color: "primary.main",
  fontWeight: 700,
};

function DontShowAgain() {
  const { dontShowAgain } = useTranslations().dialogs.localProxy;
  const [isHidden, store] = usePreference(ConfigOptions.hideLocalProxyOnPick);
  return <OptionRow kind="checkbox" label={dontShowAgain} checked={isHidden} onClick={() => store(!isHidden)} />;
}
