import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { CheckAgainButton } from "./check_again_button.tsx";
import { ServiceCheckBody } from "./service_check_body.tsx";
import { serviceCheckProvider } from "./service_check_provider.ts";
import { ServiceRequestButton } from "./service_request_button.tsx";

/** Which online services work through one outbound. */
export default function ServiceCheckDialog({ name, tag, close }: { name: string; tag: string; close: Close<void> }) {
  const { common, dialogs } = useTranslations();
  const { title, seenAs } = dialogs.serviceCheck;
  const check = useWatch(serviceCheckProvider(tag));
  const ip = check.value?.ip;
  return (
    <AlertDialog
      title={
        <>
          {title}
          <Typography variant="bodySmall" color="textSecondary" component="div">
            <bdi>{name}</bdi>
            {ip && <> · {seenAs({ ip })}</>}
          </Typography>
        </>
      }
      actions={
        <>
          <ServiceRequestButton />
          <CheckAgainButton tag={tag} variant="text" />
          <Button onClick={() => close()}>{common.close}</Button>
        </>
      }
    >
      <Box sx={{ width: 440, maxWidth: "100%" }}>
        <ServiceCheckBody check={check} />
      </Box>
    </AlertDialog>
  );
}
