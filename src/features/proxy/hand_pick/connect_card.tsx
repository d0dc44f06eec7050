/*
 * Draws a notice with one button that starts the connection. The label and the spinner follow the
 * watched disconnected flag, while the notifier is read at the moment of the tap, so the card
 * keeps no state of its own.
 */
import OfflineIcon from "@mui/icons-material/CloudOffRounded";
import PowerIcon from "@mui/icons-material/PowerSettingsNewRounded";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";
import { NoteBox } from "../widget/warnings/note_box.tsx";

/** Without a core nobody knows which proxies work. */
export function ConnectCard() {
  const { connection, dialogs } = useTranslations();
  const app = useContainer();
  // Whatever isn't disconnected counts as being on the way. The button then says so and spins, and
  // since MUI disables a loading button, a second tap can't toggle the connection off again.
  const isDisconnected = useWatch(isDisconnectedProvider);
  return (
    <NoteBox tone="primary" icon={<OfflineIcon />} title={dialogs.keepTags.offlineTitle}>
      <Typography variant="bodyMedium">{dialogs.keepTags.offline}</Typography>
      <Button
        color="inherit"
        startIcon={<PowerIcon />}
        loading={!isDisconnected}
        loadingPosition="start"
        onClick={() => app.read(connectionNotifierProvider.notifier).toggleConnection()}
      >
        {isDisconnected ? connection.connect : connection.connecting}
      </Button>
    </NoteBox>
  );
}
