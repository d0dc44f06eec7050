import EditIcon from "@mui/icons-material/EditRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Preference } from "../../../core/preferences/preferences_notifier.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { proxyUser } from "../../../core/utils/proxy_secret.ts";
import { ShimmerSkeleton } from "../../../core/widget/motion/skeleton.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { CopyTile } from "./copy_tile.tsx";
import { FieldEditor } from "./field_editor.tsx";

type Field = "port" | "password";

interface Props {
  addressLabel: string;
  /** None while it is looked for. */
  address: string | undefined;
  port: Preference<number>;
  /** Empty when the proxy doesn't ask for one. */
  secret: string;
  setPassword: () => void;
  removePassword?: () => void;
}

/** What another app has to be told about the proxy: to copy, and to change in place. */
export function ProxyFields({ addressLabel, address, port, secret, setPassword, removePassword }: Props) {
  const { common, dialogs } = useTranslations();
  const { localProxy, qrCode } = dialogs;
  const portNotifier = useWatch(port.notifier);
  const [portNumber, storePort] = usePreference(port);
  const [, storeSecret] = usePreference(ConfigOptions.lanSharingPassword);
  const [edited, setEdited] = useState<Field>();
  const [last, setLast] = useState<Field>(); // gets the focus back
  const edit = (field: Field | undefined) => {
    setEdited(field);
    setLast(field ?? edited);
  };
  const editButton = (field: Field) => (
    <Tooltip title={localProxy.edit}>
      <IconButton autoFocus={last === field} onClick={() => edit(field)}>
        <EditIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
  return (
    <Box sx={{ display: "grid", gap: 1 }}>
      {edited === "port" ? (
        <FieldEditor
          kind="number"
          label={qrCode.port}
          initialText={String(portNumber)}
          validator={(text) => {
            if (!(Number(text) >= 1024 && Number(text) <= 65535)) return localProxy.portRange;
            return portNotifier.accepts(Number(text)) ? null : common.invalidValue;
          }}
          onSave={async (text) => {
            await storePort(Number(text));
            edit(undefined);
          }}
          onCancel={() => edit(undefined)}
        />
      ) : (
        <Box sx={row}>
          <CopyTile isWide label={addressLabel} text={address}>
            {address ?? <ShimmerSkeleton width={96} height={16} />}
          </CopyTile>
          <CopyTile label={qrCode.port} text={String(portNumber)} action={editButton("port")} />
        </Box>
      )}
      {edited === "password" ? (
        <FieldEditor
          kind="secret"
          label={qrCode.password}
          initialText={secret}
          validator={(text) => (text.length >= 4 ? null : localProxy.passwordTooShort)}
          onSave={async (text) => {
            await storeSecret(text);
            edit(undefined);
          }}
          onCancel={() => edit(undefined)}
          extraAction={
            removePassword && {
              label: localProxy.removePassword,
              onTap: () => {
                removePassword();
                edit(undefined);
              },
            }
          }
        />
      ) : secret ? (
        <Box sx={row}>
          <CopyTile label={qrCode.username} text={proxyUser} />
          <CopyTile isWide label={qrCode.password} text={secret} action={editButton("password")}>
            ••••••••
          </CopyTile>
        </Box>
      ) : (
        <Box sx={noPassword}>
          <Typography variant="bodyMedium" sx={{ flex: "1 1 auto" }}>
            {localProxy.noPassword}
          </Typography>
          <Button
            autoFocus={last === "password"}
            onClick={() => {
              setLast("password");
              setPassword();
            }}
          >
            {localProxy.setPassword}
          </Button>
        </Box>
      )}
    </Box>
  );
}

const row = { display: "flex", flexWrap: "wrap", gap: 1 };

const noPassword = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  minHeight: 56,
  pl: 1.75,
  pr: 0.5,
  borderRadius: 3,
  backgroundColor: tint(color.error, 14),
  color: "error.main",
};
