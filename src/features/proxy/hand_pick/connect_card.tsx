import OfflineIcon from "@mui/icons-material/CloudOffRounded";
import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";
import { Note } from "../keep_top/keep_top_notes.tsx";

/** Without a core nobody knows which proxies work. */
export function ConnectCard() {
  const { connection, dialogs } = useTranslations();
  const app = useContainer();
  const isDisconnected = useWatch(isDisconnectedProvider);
  return (
    <Note
      tone="primary"
      icon={<OfflineIcon />}
      button={
        <Button
          color="inherit"
          startIcon={<PowerIcon />}
          loading={!isDisconnected}
          loadingPosition="start"
          onClick={() => app.read(connectionNotifierProvider.notifier).toggleConnection()}
        >
          {isDisconnected ? connection.connect : connection.connecting}
        </Button>
      }
    >
      <Typography variant="labelLarge">{dialogs.keepTags.offlineTitle}</Typography>
      <Typography variant="bodyMedium">{dialogs.keepTags.offline}</Typography>
    </Note>
  );
}
