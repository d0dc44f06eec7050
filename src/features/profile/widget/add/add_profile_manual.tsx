import BuildIcon from "@mui/icons-material/BuildRounded";
import CloseIcon from "@mui/icons-material/CloseRounded";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import Stack from "@mui/material/Stack";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { type FormEvent, useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { overlaysProvider } from "../../../../core/router/overlays.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import { isUrl } from "../../../../core/utils/text/text_checks.ts";
import { CustomTextFormField } from "../../../../core/widget/inputs/custom_text_form_field.tsx";
import { Section } from "../../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../../core/widget/lists/setting_row.tsx";
import { SheetHeader } from "../../../../core/widget/sheets/sheet_header.tsx";
import { addProfileNotifierProvider } from "../../notifier/add_profile_notifier.ts";
import { addProfilePageNotifierProvider } from "../../notifier/add_profile_page_notifier.ts";
import { AutoUpdateChoices } from "../updates/auto_update_choices.tsx";

/** A subscription's link, typed in, with the user's choices for it. */
export function AddProfileManual() {
  const t = useTranslations();
  const app = useContainer();
  const [name, setName] = useState("");
  const [url, setUrl] = useState("");
  const [hours, setHours] = useState(0);
  const [isAutoUpdateDisable, setAutoUpdateDisable] = useState(false);
  const [isChecked, setChecked] = useState(false);

  const texts = t.pages.profileDetails.form;
  const problems = {
    name: name.trim() ? null : texts.emptyName,
    url: isUrl(url) ? null : texts.invalidUrl,
  };
  const add = (event: FormEvent) => {
    event.preventDefault();
    setChecked(true);
    if (problems.name || problems.url) return;
    const choices = { name: name.trim(), isAutoUpdateDisable, updateInterval: hours || undefined };
    void app.read(addProfileNotifierProvider.notifier).addManual(url.trim(), choices);
  };
  const build = () => {
    app.read(overlaysProvider).closeAll();
    const page = () => import("../../config_editor/manual_profile_page.tsx");
    void app.read(dialogNotifierProvider)._show(page, {}, "FullScreenFrame");
  };
  const { manual } = t.pages.configEditor;
  return (
    <form onSubmit={add} noValidate>
      <SheetHeader
        title={t.common.manually}
        action={
          <Tooltip title={t.common.close}>
            <IconButton edge="end" onClick={() => app.read(addProfilePageNotifierProvider.notifier).goOptions()}>
              <CloseIcon />
            </IconButton>
          </Tooltip>
        }
      />
      <Stack sx={{ gap: 2, px: 1 }}>
        <Section>
          <SettingRow
            kind="link"
            icon={<BuildIcon />}
            title={manual.entry}
            subtitle={manual.entryHint}
            onClick={build}
          />
        </Section>
        <Typography variant="titleSmall" component="h3" color="primary" sx={{ pt: 1 }}>
          {manual.subscriptionTitle}
        </Typography>
        <CustomTextFormField
          label={t.common.name}
          hint={texts.nameHint}
          value={name}
          onChange={setName}
          error={isChecked ? problems.name : null}
        />
        <CustomTextFormField
          label={t.common.url}
          hint={texts.urlHint}
          value={url}
          onChange={setUrl}
          error={isChecked ? problems.url : null}
          autoCorrect={false}
        />
        <AutoUpdateChoices
          isDisabled={isAutoUpdateDisable}
          onDisable={setAutoUpdateDisable}
          hours={hours}
          onHours={setHours}
        />
        <Button type="submit" variant="contained" size="large">
          {t.common.add}
        </Button>
      </Stack>
    </form>
  );
}
