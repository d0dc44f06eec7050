import Button from "@mui/material/Button";
import type { ReactNode } from "react";
import { useTranslations } from "../../localization/use_translations.ts";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import type { Close } from "../overlays.ts";

export interface ConfirmationProps {
  readonly title: string;
  readonly message: string;
  readonly icon?: ReactNode;
  /** The label of the confirming button, "OK" by default. */
  readonly positiveBtnTxt?: string;
  /** Tells apart questions that read the same, so that the second one isn't taken for a double tap. */
  readonly key?: string;
}

type Props = ConfirmationProps & { close: Close<boolean> };

export default function ConfirmationDialog({ title, message, icon, positiveBtnTxt, close }: Props) {
  const { common } = useTranslations();
  return (
    <AlertDialog
      icon={icon}
      title={title}
      actions={
        <>
          <Button autoFocus onClick={() => close(false)}>
            {common.cancel}
          </Button>
          <Button onClick={() => close(true)}>{positiveBtnTxt ?? common.ok}</Button>
        </>
      }
    >
      {message}
    </AlertDialog>
  );
}
