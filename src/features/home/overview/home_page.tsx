import TuneIcon from "@mui/icons-material/TuneRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";

export default function HomePage() {
  const { home } = useTranslations().pages;
  const sheets = useWatch(bottomSheetsNotifierProvider);
  return (
    <PageScaffold
      title={home.title}
      actions={
        <IconButton aria-label={home.quickSettings} onClick={() => sheets.showQuickSettings()}>
          <TuneIcon />
        </IconButton>
      }
    >
      {null}
    </PageScaffold>
  );
}
