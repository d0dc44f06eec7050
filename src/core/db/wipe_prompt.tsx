import StorageIcon from "@mui/icons-material/StorageRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Dialog from "@mui/material/Dialog";
import DialogActions from "@mui/material/DialogActions";
import DialogContent from "@mui/material/DialogContent";
import DialogTitle from "@mui/material/DialogTitle";
import Stack from "@mui/material/Stack";
import { useState } from "react";
import { useTranslations } from "../localization/use_translations.ts";
import { infraLogger } from "../logger/logger.ts";
import { stackTraceOf } from "../model/failure.ts";
import { webAddresses } from "../model/web_addresses.ts";
import { inAppNotificationControllerProvider } from "../notification/in_app_notification_controller.ts";
import { jsonExporterProvider } from "../notification/json_exporter.ts";
import { useContainer } from "../state/react.tsx";
import { useMutation } from "../utils/async/use_mutation.ts";
import { uriUtilsProvider } from "../utils/device/uri_utils.ts";
import { textOf } from "../utils/format/text_form.ts";
import { EmptyState } from "../widget/empty_state.tsx";
import { NewerDatabaseError } from "./schema.ts";
import { isStorageError } from "./storage_error.ts";

const logger = infraLogger("WipePrompt");

interface Props {
  /** Why the database can't be opened. */
  error: unknown;
  reopen: () => Promise<void>;
  wipe: () => Promise<void>;
  onOpened: () => void;
}

/** Without its database the app has no profiles to show: the ways on are another try and the wipe. */
export function WipePrompt({ error: firstError, reopen, wipe, onOpened }: Props) {
  const { common, dialogs, errors } = useTranslations();
  const app = useContainer();
  const [isAsking, setAsking] = useState(false);
  const [retried, setRetried] = useState<{ error: unknown }>();
  const retrying = useMutation({
    onSuccess: onOpened,
    onFailure(error) {
      logger.warning("error opening the database again", error);
      setRetried({ error });
    },
  });
  const wiping = useMutation({
    onSuccess: onOpened,
    onFailure(failure) {
      logger.error("error wiping the database", failure);
      app.read(inAppNotificationControllerProvider).showErrorToast(errors.unexpected);
    },
  });
  const isWiping = wiping.state.kind === "inProgress";
  const isRetrying = retrying.state.kind === "inProgress";

  const error = retried?.error ?? firstError;
  const isOfStorage = isStorageError(error);
  const isNewer = error instanceof NewerDatabaseError;
  const { title, msg } = isNewer ? dialogs.dbNewerThanApp : dialogs.dbBroken;
  const wipeLabel = isNewer ? dialogs.dbNewerThanApp.deleteData : dialogs.dbBroken.wipeData;
  const copyError = () =>
    app.read(jsonExporterProvider).copy("the error", `${textOf(error)}\n${stackTraceOf(error) ?? ""}`);

  return (
    <Box component="main" sx={{ minHeight: "100dvh", display: "grid", alignItems: "center", px: 2 }}>
      <EmptyState
        icon={<StorageIcon />}
        title={title}
        message={isOfStorage ? (error as Error).message : msg}
        action={
          <Stack spacing={1}>
            {isOfStorage && (
              <Button
                variant="contained"
                disabled={isWiping}
                loading={isRetrying}
                onClick={() => retrying.start(reopen)}
              >
                {errors.tryAgain}
              </Button>
            )}
            {isNewer ? (
              <Button variant="contained" onClick={() => app.read(uriUtilsProvider).tryLaunch(webAddresses.releases)}>
                {dialogs.dbNewerThanApp.downloadLatest}
              </Button>
            ) : (
              <Button variant="tonal" onClick={copyError}>
                {dialogs.dbBroken.copyError}
              </Button>
            )}
            {(!isOfStorage || retried) && (
              <Button color="error" disabled={isRetrying} loading={isWiping} onClick={() => setAsking(true)}>
                {wipeLabel}
              </Button>
            )}
          </Stack>
        }
      />
      <Dialog open={isAsking} onClose={() => setAsking(false)}>
        <DialogTitle>{wipeLabel}</DialogTitle>
        <DialogContent>{isNewer ? dialogs.dbNewerThanApp.deleteConfirm : dialogs.dbBroken.wipeConfirm}</DialogContent>
        <DialogActions>
          <Button autoFocus onClick={() => setAsking(false)}>
            {common.cancel}
          </Button>
          <Button
            color="error"
            onClick={() => {
              setAsking(false);
              wiping.start(wipe);
            }}
          >
            {wipeLabel}
          </Button>
        </DialogActions>
      </Dialog>
    </Box>
  );
}
