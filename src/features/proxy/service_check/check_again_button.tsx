/*
 * Draws a button that drops the state of the check kept for one tag, so that the provider runs it
 * afresh. The button watches that same provider, which is how it shows progress, even of a run
 * that was started elsewhere.
 */
import RefreshIcon from "@mui/icons-material/RefreshRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { RunButton } from "../../../core/widget/inputs/run_button.tsx";
import { isRunning, serviceCheckProvider } from "./service_check_provider.ts";

/** Starts the check of an outbound anew. */
export function CheckAgainButton({ tag, variant }: { tag: string; variant: "outlined" | "text" }) {
  const { checkAgain } = useTranslations().dialogs.serviceCheck;
  const app = useContainer();
  return (
    <RunButton
      variant={variant}
      icon={<RefreshIcon />}
      isRunning={useWatch(serviceCheckProvider(tag), isRunning)}
      onClick={() => app.invalidate(serviceCheckProvider(tag))}
    >
      {checkAgain}
    </RunButton>
  );
}
