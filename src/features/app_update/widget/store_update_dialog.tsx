import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { type OfferedVersions, UpdateOffer } from "./update_offer.tsx";

/** Answers whether the user wants to go to the store. */
export default function StoreUpdateDialog({ close, ...versions }: OfferedVersions & { close: Close<boolean> }) {
  const { common, dialogs } = useTranslations();
  return (
    <UpdateOffer
      {...versions}
      actions={
        <>
          <Button autoFocus onClick={() => close(false)}>
            {common.later}
          </Button>
          <Button onClick={() => close(true)}>{dialogs.newVersion.updateNow}</Button>
        </>
      }
    />
  );
}
