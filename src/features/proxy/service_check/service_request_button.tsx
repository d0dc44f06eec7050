import AddCommentIcon from "@mui/icons-material/AddCommentOutlined";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { openServiceRequestBot } from "./open_service_request_bot.ts";

export function ServiceRequestButton() {
  const { request } = useTranslations().dialogs.serviceCheck;
  const app = useContainer();
  return (
    <Button startIcon={<AddCommentIcon />} onClick={() => openServiceRequestBot(app)}>
      {request}
    </Button>
  );
}
