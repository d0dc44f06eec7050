/*
 * Edits one entry in two views, a form and its JSON, both backed by the draft from
 * `useEntryDraft`. `json` tells which view is open: it is undefined while the form is shown.
 * Changes go to the draft, and only Done takes the edited entry out of it and closes the page with
 * it. Tapping the view that is already selected gives null, which is ignored so that one view
 * stays open.
 */
import AddIcon from "@mui/icons-material/AddRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import ToggleButton from "@mui/material/ToggleButton";
import ToggleButtonGroup from "@mui/material/ToggleButtonGroup";
import { useEffect, useRef } from "react";
import type { JsonObject } from "../../../core/json/json.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { protocolName } from "../../proxy/model/tag_labels.ts";
import { memberTemplates } from "../json_editor/outbound_templates.ts";
import { CodeField } from "./code_field.tsx";
import { type EntryList, textIn } from "./config_entries.ts";
import { EntryFields } from "./entry_fields.tsx";
import { entryFault, withOption } from "./entry_form.ts";
import { useDiscardQuestion } from "./use_discard_question.ts";
import { type EntryView, useEntryDraft } from "./use_entry_draft.ts";

interface Props {
  entry: JsonObject;
  /**
   * Affects only the title.
   */
  isNew?: boolean;
  list: EntryList;
  /** The tags of all other entries. */
  takenTags: ReadonlySet<string>;
  close: Close<JsonObject>;
}

/**
 * Pairs of an option's name and the members it adds; the name serves as the menu title. The menu
 * is shown only for outbounds in the form view.
 */
const outboundOptions = [...(memberTemplates["config.outbounds"] ?? [])];

/** One proxy, as a form or as JSON. Answers the edited entry. */
export default function ProxyEditorPage({ entry, isNew = false, list, takenTags, close }: Props) {
  const t = useTranslations();
  const texts = t.pages.configEditor;
  const check = { t, takenTags };
  // `refusals` stays at 0 until Done is turned down, and faults are shown only from then on, so a
  // new entry doesn't open full of errors.
  const { fields, json, refusals, ...draft } = useEntryDraft(entry, check);
  useDiscardQuestion(() => draft.isChanged, close);

  const view = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Moves the focus to the first field marked invalid, which may be far out of sight. It runs
    // after rendering, when the marks are in place, and the changing count lets it run again for
    // another refusal.
    if (refusals > 0) view.current?.querySelector<HTMLElement>("[aria-invalid=true]")?.focus();
  }, [refusals]);

  const done = () => {
    const edited = draft.take();
    // Without an entry to take, the page stays open with the draft as it is.
    if (edited) close(edited);
  };
  return (
    <PageScaffold
      title={isNew ? texts.newItem({ protocol: protocolName(textIn(entry, "type")) }) : texts.editItem}
      actions={
        <Button startIcon={<CheckIcon />} onClick={done}>
          {t.common.done}
        </Button>
      }
    >
      <ToggleButtonGroup
        exclusive
        fullWidth
        value={json === undefined ? "form" : "json"}
        onChange={(_, next: EntryView | null) => next && draft.showView(next)}
      >
        <ToggleButton value="form">{texts.formView}</ToggleButton>
        <ToggleButton value="json">{texts.jsonView}</ToggleButton>
      </ToggleButtonGroup>
      <div ref={view}>
        {json === undefined ? (
          <EntryFields
            fields={fields}
            onChange={draft.changeFields}
            list={list}
            check={refusals > 0 ? check : undefined}
          />
        ) : (
          <Box sx={{ pt: 2 }}>
            <CodeField
              label={texts.jsonView}
              value={json}
              error={refusals > 0 ? entryFault(json, t) : undefined}
              onChange={draft.changeJson}
              isMultiline
              minRows={12}
            />
          </Box>
        )}
      </div>
      {json === undefined && list === "outbounds" && (
        <Box sx={{ pt: 2 }}>
          <AdaptiveMenu
            items={outboundOptions.map(([title, members]) => ({
              title,
              // Works on the fields of the current render, so anything typed before, even
              // unfinished JSON, is carried along.
              onTap: () => draft.changeFields(withOption(fields, members)),
            }))}
            builder={(toggle) => (
              <Button startIcon={<AddIcon />} onClick={toggle}>
                {texts.addOption}
              </Button>
            )}
          />
        </Box>
      )}
    </PageScaffold>
  );
}
