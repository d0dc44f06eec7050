import RefreshIcon from "@mui/icons-material/RefreshRounded";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { isRunning, serviceCheckProvider } from "./service_check_provider.ts";

/** Starts the check of an outbound anew. */
export function CheckAgainButton({ tag, variant }: { tag: string; variant?: "outlined" }) {
  const { checkAgain } = useTranslations().dialogs.serviceCheck;
  const app = useContainer();
  const isBusy = useWatch(serviceCheckProvider(tag), isRunning);
  return (
    <Button
      variant={variant}
      startIcon={<RefreshIcon />}
      disabled={isBusy}
      onClick={() => app.invalidate(serviceCheckProvider(tag))}
    >
      {checkAgain}
    </Button>
  );
}
