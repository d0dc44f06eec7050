import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";

/** Why the portal didn't do what the user wanted. */
export function ErrorBox({ error }: { error: unknown }) {
  const { type, message } = ErrorPresenter.errorToPair(useTranslations(), error);
  return (
    <Box role="alert" sx={{ p: 2, borderRadius: 2, bgcolor: "errorContainer", color: "onErrorContainer" }}>
      <Typography variant={message ? "titleSmall" : "bodyMedium"}>
        <bdi>{type}</bdi>
      </Typography>
      {message && <Typography variant="bodyMedium">{message}</Typography>}
    </Box>
  );
}
