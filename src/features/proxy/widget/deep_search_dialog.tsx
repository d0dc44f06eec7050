import GlobeSearchIcon from "@mui/icons-material/TravelExploreRounded";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";

export type DeepSearchChoice = "notNow" | "deepSearch" | "anyRegion";

interface Props {
  /** Of the outbound that found no way through. */
  name: string;
  /** Where its Psiphon servers were looked for, unless anywhere would do. */
  region: string | undefined;
  close: Close<DeepSearchChoice>;
}

export default function DeepSearchDialog({ name, region, close }: Props) {
  const texts = useTranslations().pages.proxies.deepSearch;
  return (
    <AlertDialog
      icon={<GlobeSearchIcon />}
      title={region ? texts.regionTitle({ region }) : texts.title}
      actions={
        <>
          <Button onClick={() => close("notNow")}>{texts.notNow}</Button>
          <Button variant={region ? "text" : "contained"} onClick={() => close("deepSearch")}>
            {texts.start}
          </Button>
          {region && (
            <Button variant="contained" onClick={() => close("anyRegion")}>
              {texts.anyRegion}
            </Button>
          )}
        </>
      }
    >
      {region ? texts.regionMessage({ name, region }) : texts.message({ name })}
    </AlertDialog>
  );
}
