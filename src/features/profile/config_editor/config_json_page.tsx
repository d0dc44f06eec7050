import CheckIcon from "@mui/icons-material/CheckRounded";
import Button from "@mui/material/Button";
import { useRef } from "react";
import { isJsonObject, type JsonObject } from "../../../core/json/json.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { JsonEditor } from "../json_editor/json_editor.tsx";
import type { JsonEditorState } from "../json_editor/json_editor_state.ts";
import { useDiscardQuestion } from "./use_discard_question.ts";

/** A whole configuration. Answers the edited one. */
export default function ConfigJsonPage({ config, close }: { config: string; close: Close<JsonObject> }) {
  const { common, pages } = useTranslations();
  const { jsonTitle, invalidJson, notAnObject } = pages.configEditor;
  const app = useContainer();
  const editor = useRef<Pick<JsonEditorState, "read">>(null);
  const isChanged = useRef(false);
  const onChanged = () => {
    isChanged.current = true;
  };
  useDiscardQuestion(() => {
    try {
      editor.current?.read(); // The last keys are reported now.
      return isChanged.current;
    } catch {
      return true; // Only typing makes a text that doesn't parse.
    }
  }, close);
  const done = () => {
    const toasts = app.read(inAppNotificationControllerProvider);
    try {
      const edited = editor.current?.read();
      if (isJsonObject(edited)) close(edited);
      else toasts.showErrorToast(notAnObject);
    } catch (error) {
      toasts.showErrorToast(invalidJson({ error: (error as Error).message }));
    }
  };
  return (
    <PageScaffold
      title={jsonTitle}
      actions={
        <Button startIcon={<CheckIcon />} onClick={done}>
          {common.done}
        </Button>
      }
    >
      <JsonEditor ref={editor} json={config} onChanged={onChanged} />
    </PageScaffold>
  );
}
