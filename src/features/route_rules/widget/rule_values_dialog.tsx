import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { CodeText } from "../../../core/widget/text/code_text.tsx";

import { AppInfo } from "../../app_based_routing/widget/app_info.tsx";

interface Props {
  title: string;
  values: readonly string[];
  /** Whether they are package names. */
  isApps: boolean;
  close: Close<void>;
}

/** All values of a rule's list, to read and to copy. */
export default function RuleValuesDialog({ title, values, isApps, close }: Props) {
  const { common, pages } = useTranslations();
  const exporter = useWatch(jsonExporterProvider);
  const text = values.join("\n");
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button startIcon={<CopyIcon />} onClick={() => exporter.copy("rule values", text)}>
            {pages.settings.routing.routeRule.copyAll}
          </Button>
          <Button onClick={() => close()}>{common.close}</Button>
        </>
      }
    >
      {isApps ? (
        values.map((packageName) => <AppInfo key={packageName} packageName={packageName} />)
      ) : (
        <CodeText>{text}</CodeText>
      )}
    </AlertDialog>
  );
}
