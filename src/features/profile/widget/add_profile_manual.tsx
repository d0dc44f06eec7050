import CloseIcon from "@mui/icons-material/CloseRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Collapse from "@mui/material/Collapse";
import IconButton from "@mui/material/IconButton";
import Slider from "@mui/material/Slider";
import Stack from "@mui/material/Stack";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { type FormEvent, useId, useState } from "react";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { isUrl } from "../../../core/utils/text_checks.ts";
import { CustomTextFormField } from "../../../core/widget/custom_text_form_field.tsx";
import { SettingRow } from "../../../core/widget/setting_row.tsx";
import { SheetHeader } from "../../../core/widget/sheet_header.tsx";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import { addProfilePageNotifierProvider } from "../notifier/add_profile_page_notifier.ts";

/** A subscription's link, typed in, with the user's choices for it. */
export function AddProfileManual() {
  const t = useTranslations();
  const app = useContainer();
  const intervalLabel = useId();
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
      <Stack sx={{ gap: 2, px: 1, pt: 1 }}>
        <CustomTextFormField
          label={t.common.name}
          hint={texts.nameHint}
          value={name}
          onChange={setName}
          error={isChecked ? problems.name : null}
          autoFocus
        />
        <CustomTextFormField
          label={t.common.url}
          hint={texts.urlHint}
          value={url}
          onChange={setUrl}
          error={isChecked ? problems.url : null}
          autoCorrect={false}
        />
        <div>
          <SettingRow
            kind="switch"
            title={texts.disableAutoUpdate}
            checked={isAutoUpdateDisable}
            onChange={setAutoUpdateDisable}
          />
          <Collapse in={!isAutoUpdateDisable}>
            <Stack direction="row" sx={{ justifyContent: "space-between", gap: 2, px: 2, pt: 1 }}>
              <Typography id={intervalLabel}>{texts.autoUpdateInterval}</Typography>
              <Typography color="primary">{intervalText(t, hours)}</Typography>
            </Stack>
            <Box sx={{ px: 2.5 }}>
              <Slider
                aria-labelledby={intervalLabel}
                getAriaValueText={(value) => intervalText(t, value)}
                value={hours}
                max={96}
                onChange={(_, value) => setHours(value)}
              />
            </Box>
          </Collapse>
        </div>
        <Button type="submit" variant="contained" size="large">
          {t.common.add}
        </Button>
      </Stack>
    </form>
  );
}

/** Whole hours, as days and hours. */
function intervalText({ common }: Translations, hours: number): string {
  const { day, hour } = common.interval;
  if (hours === 0) return common.auto;
  return [day({ n: Math.trunc(hours / 24) }), hour({ n: hours % 24 })].filter(Boolean).join(" ");
}
