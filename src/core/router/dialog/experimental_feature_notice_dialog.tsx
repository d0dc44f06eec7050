/*
 * Warns before connecting with experimental features and answers whether to go on; only the
 * connect button answers true. The checkbox is independent of that answer: it writes the
 * preference at once, so the choice lasts even if the user then cancels. The notifier reads the
 * same preference before it opens this dialog, and skips the warning when it is set.
 */
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useTranslations } from "../../localization/use_translations.ts";
import { useContainer, useWatch } from "../../state/react.tsx";
import { OptionRow } from "../../widget/lists/option_row.tsx";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import { useRouter } from "../go_router_notifer.ts";
import type { Close } from "../overlays.ts";
import { disableExperimentalFeatureNoticeProvider } from "./experimental_feature_notice.ts";

export default function ExperimentalFeatureNoticeDialog({ close }: { close: Close<boolean> }) {
  const { common, connection, dialogs, pages } = useTranslations();
  const { title, msg, disable } = dialogs.experimentalNotice;
  const app = useContainer();
  const router = useRouter();
  const isDisabled = useWatch(disableExperimentalFeatureNoticeProvider);
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button
            onClick={() => {
              // Answers the waiting connection attempt with false before leaving for the settings,
              // so that going there never counts as consent.
              close(false);
              router.go("settings");
            }}
          >
            {pages.settings.title}
          </Button>
          <Button onClick={() => close(false)}>{common.cancel}</Button>
          <Button onClick={() => close(true)}>{connection.connect}</Button>
        </>
      }
    >
      <Box sx={{ pb: 1 }}>{msg}</Box>
      <OptionRow
        kind="checkbox"
        label={disable}
        checked={isDisabled}
        onClick={() => app.read(disableExperimentalFeatureNoticeProvider.notifier).update(!isDisabled)}
      />
    </AlertDialog>
  );
}
