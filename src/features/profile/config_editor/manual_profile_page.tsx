/*
 * Lets the user name a new profile and fill it with proxies, then hands both to the notifier that
 * adds profiles. The configuration is kept as JSON text, which `ConfigEditor` receives and
 * replaces through `setConfig`. While an add is running the inputs are inert, so what is on screen
 * stays what was sent.
 */
import CheckIcon from "@mui/icons-material/CheckRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { CustomTextFormField } from "../../../core/widget/inputs/custom_text_form_field.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import { ConfigEditor } from "./config_editor.tsx";
import { hasEntries } from "./config_entries.ts";
import { useDiscardQuestion } from "./use_discard_question.ts";

/** A new profile, built proxy by proxy. */
export default function ManualProfilePage({ close }: { close: Close<void> }) {
  const { common, pages } = useTranslations();
  const { manual } = pages.configEditor;
  const app = useContainer();
  const isAdding = useWatch(addProfileNotifierProvider, ({ kind }) => kind === "loading");
  const [name, setName] = useState("");
  const [config, setConfig] = useState('{"outbounds": [], "endpoints": []}');
  // Set by the first attempt to save, so an untouched form doesn't complain about its empty name.
  // From then on the error follows the typing.
  const [isChecked, setChecked] = useState(false);
  const isEmpty = !hasEntries(config);
  useDiscardQuestion(() => name !== "" || !isEmpty, close);

  const save = async () => {
    setChecked(true);
    if (!name.trim()) return;
    // The name is checked first, so this toast appears only once there is one.
    if (isEmpty) return app.read(inAppNotificationControllerProvider).showErrorToast(manual.empty);
    await app.read(addProfileNotifierProvider.notifier).addConfig(config, name.trim());
    // Read anew after the wait, as the result is in the notifier's state and not in what
    // `addConfig` answers. Anything but data that is true keeps the page open with its input.
    const { kind, value } = app.read(addProfileNotifierProvider);
    if (kind === "data" && value) close();
  };
  return (
    <PageScaffold
      title={manual.title}
      actions={
        <Button startIcon={<CheckIcon />} loading={isAdding} onClick={save}>
          {common.save}
        </Button>
      }
    >
      <Box inert={isAdding} sx={{ pt: 1 }}>
        <CustomTextFormField
          label={common.name}
          hint={manual.nameHint}
          value={name}
          onChange={setName}
          error={isChecked && !name.trim() ? pages.profileDetails.form.emptyName : null}
        />
        <ConfigEditor config={config} onChanged={setConfig} />
      </Box>
    </PageScaffold>
  );
}
