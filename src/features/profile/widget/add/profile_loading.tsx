import RetryIcon from "@mui/icons-material/RefreshRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import LinearProgress from "@mui/material/LinearProgress";
import Stack from "@mui/material/Stack";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../../core/model/error_presenter.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { addProfileNotifierProvider, addProfileRetryProvider } from "../../notifier/add_profile_notifier.ts";

export function ProfileLoading() {
  const t = useTranslations();
  const app = useContainer();
  const retry = useWatch(addProfileRetryProvider);
  const { loading, retrying, retryingNext } = t.pages.profileDetails.form;
  return (
    <Stack sx={{ alignItems: "center", gap: 3, px: 3, py: 4 }}>
      <Typography variant="titleMedium" component="h2">
        {loading}
      </Typography>
      <Box role="status" sx={{ "&:empty": { display: "none" } }}>
        {retry && (
          <Stack direction="row" sx={note}>
            <RetryIcon />
            <Typography variant="bodyMedium">
              {retrying({ failed: retry.next - 1, reason: ErrorPresenter.presentShortError(t, retry.failure) })}
              <br />
              {retryingNext({ next: retry.next, of: retry.of })}
            </Typography>
          </Stack>
        )}
      </Box>
      <LinearProgress aria-label={loading} />
      <Button onClick={() => app.invalidate(addProfileNotifierProvider)}>{t.common.cancel}</Button>
    </Stack>
  );
}

const note = { gap: 1.5, p: 2, borderRadius: 4, bgcolor: "errorContainer", color: "onErrorContainer" };
