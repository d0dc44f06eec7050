/*
 * Shows a presented error with copyable text; when the message is empty, the type moves from the
 * title into the body, and only the type is copied.
 */
import Box from "@mui/material/Box";
import type { PresentedError } from "../../model/failure.ts";
import type { Close } from "../overlays.ts";
import { CopyableAlert } from "./copyable_alert.tsx";

type Props = PresentedError & { close: Close<void> };

export default function CustomAlertDialog({ type, message, close }: Props) {
  return (
    <CopyableAlert title={message && type} text={message ? `${type}\n\n${message}` : type} close={close}>
      <Box dir="auto" data-selectable>
        {message || type}
      </Box>
    </CopyableAlert>
  );
}
