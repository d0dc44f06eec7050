import CopiesIcon from "@mui/icons-material/CopyAllRounded";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import type { DuplicateProfileChoice } from "../../model/duplicate_profile_choice.ts";

interface Props {
  /** Of the profile that has the link already. */
  name: string;
  close: Close<DuplicateProfileChoice>;
}

export default function DuplicateProfileDialog({ name, close }: Props) {
  const { common, pages } = useTranslations();
  const texts = pages.profiles.duplicate;
  return (
    <AlertDialog
      icon={<CopiesIcon />}
      title={texts.title}
      actions={
        <>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button onClick={() => close("addCopy")}>{texts.addCopy}</Button>
          <Button variant="contained" autoFocus onClick={() => close("useExisting")}>
            {texts.useExisting}
          </Button>
        </>
      }
    >
      {texts.message({ name })}
    </AlertDialog>
  );
}
