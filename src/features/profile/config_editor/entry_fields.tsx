import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import ExpandIcon from "@mui/icons-material/ExpandMoreRounded";
import LockIcon from "@mui/icons-material/LockRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Collapse from "@mui/material/Collapse";
import ListItem from "@mui/material/ListItem";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { latinDigits } from "../../../core/utils/text/latin_digits.ts";
import { CustomTextFormField } from "../../../core/widget/inputs/custom_text_form_field.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { valueChoices } from "../json_editor/value_choices.ts";
import { CodeField } from "./code_field.tsx";
import type { EntryList } from "./config_entries.ts";
import {
  type Check,
  type Field,
  type FieldPath,
  type Fields,
  faultOf,
  fieldsFor,
  type Group,
  hasFault,
  type Leaf,
  replacementOf,
  withField,
} from "./entry_form.ts";

interface Form {
  readonly type: string;
  readonly list: EntryList;
  /** Without a field, that member is removed. */
  readonly onChange: (path: FieldPath, field?: Field) => void;
  /** None as long as faults aren't shown. */
  readonly check: Check | undefined;
}

interface Props extends Pick<Form, "list" | "check"> {
  fields: Fields;
  onChange: (fields: Fields) => void;
}

/** An entry's members: the plain ones first, then a group for each object. */
export function EntryFields({ fields, onChange, list, check }: Props) {
  const t = useTranslations().pages.configEditor;
  const [isUnfolded, setUnfolded] = useState(false);
  const form: Form = {
    type: typeIn(fields),
    list,
    check,
    onChange(path, field) {
      const next = withField(fields, path, field);
      onChange(path.join() === "type" ? fieldsFor(typeIn(next), next) : next);
    },
  };
  const groups = [...fields].filter((member): member is [string, Group] => member[1].kind === "group");
  const titles = new Map([
    ["tls", t.security],
    ["transport", t.transport],
    ["multiplex", t.multiplex],
  ]);
  const named = [...titles].flatMap(([name, title]) => {
    const group = fields.get(name);
    return group?.kind === "group" ? <GroupSection key={name} {...{ title, group, form }} path={[name]} /> : [];
  });
  const others = groups.filter(([name]) => !titles.has(name));
  const isOpen = isUnfolded || (check !== undefined && hasFault(new Map(others), check));
  return (
    <>
      <Section title={t.general}>
        <Leaves fields={fields} path={[]} form={form} />
      </Section>
      {named}
      {others.length > 0 && (
        <>
          <Section>
            <SettingRow
              kind="action"
              title={t.otherOptions}
              picture={
                <ExpandIcon color="action" sx={{ rotate: isOpen ? "180deg" : "none", transition: "rotate 200ms" }} />
              }
              onClick={() => setUnfolded(!isOpen)}
            />
          </Section>
          <Collapse in={isOpen} unmountOnExit>
            {others.map(([name, group]) => (
              <GroupSection key={name} title={name} group={group} path={[name]} form={form} />
            ))}
          </Collapse>
        </>
      )}
    </>
  );
}

/** The objects in it follow as groups of their own. */
function GroupSection({ title, group, path, form }: { title: string; group: Group; path: FieldPath; form: Form }) {
  const { remove } = useTranslations().pages.configEditor;
  return (
    <>
      <Section title={title}>
        <Leaves fields={group.fields} path={path} form={form} />
        <SettingRow
          kind="action"
          icon={<DeleteIcon />}
          title={`${remove} · ${title}`}
          onClick={() => form.onChange(path)}
        />
      </Section>
      {[...group.fields].map(([name, field]) =>
        field.kind === "group" ? (
          <GroupSection key={name} title={`${title} · ${name}`} group={field} path={[...path, name]} form={form} />
        ) : null,
      )}
    </>
  );
}

function Leaves({ fields, path, form }: { fields: Fields; path: FieldPath; form: Form }) {
  return [...fields].map(([name, field]) =>
    field.kind === "group" ? null : <LeafField key={name} leaf={field} path={[...path, name]} form={form} />,
  );
}

function LeafField({ leaf, path, form }: { leaf: Leaf; path: FieldPath; form: Form }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  const { kind, text } = leaf;
  const label = path.join() === "tag" ? common.name : (path.at(-1) ?? "");
  const write = (next: string) => form.onChange(path, { ...leaf, text: next });
  const choices = kind === "text" && valueChoices[["config", form.list, ...path].join(".")];

  if (kind === "flag") {
    return <SettingRow kind="switch" title={label} checked={text === "true"} onChange={(isOn) => write(`${isOn}`)} />;
  }
  if (choices) {
    const { none } = pages.configEditor;
    const pick = async () => {
      const picked = await app.read(dialogNotifierProvider).showSettingPicker({
        title: label,
        options: [...new Set([text, ...choices])].sort((a, b) => choices.indexOf(a) - choices.indexOf(b)),
        selected: text,
        getLabel: (choice) => choice || none,
        onReset: () => write(leaf.stored?.text ?? ""),
      });
      if (picked !== undefined) write(picked);
    };
    return <SettingRow kind="choice" title={label} value={text || none} onClick={pick} />;
  }
  if (kind === "locked") {
    const { encryptedValue, replace } = pages.profiles.protection;
    return (
      <ListItem component="div" sx={{ flexWrap: "wrap", columnGap: 2 }}>
        <ListItemIcon>
          <LockIcon />
        </ListItemIcon>
        <ListItemText primary={label} secondary={encryptedValue} />
        <Button
          sx={{ ml: "auto" }}
          aria-label={`${replace} ${label}`}
          onClick={() => form.onChange(path, replacementOf(form.type, path))}
        >
          {replace}
        </Button>
      </ListItem>
    );
  }
  const error = form.check && faultOf(leaf, path, form.check);
  const isNumeric = kind === "number" || kind === "numbers";
  return (
    <Box sx={{ px: 2, pt: 2, pb: 1.5 }}>
      {path.join() === "tag" ? (
        <CustomTextFormField label={label} value={text} error={error ?? null} onChange={write} />
      ) : (
        <CodeField
          label={label}
          value={text}
          error={error}
          onChange={(next) => write(isNumeric ? latinDigits(next) : next)}
          isMultiline={kind === "texts" || kind === "numbers" || kind === "json"}
          inputMode={kind === "number" ? "decimal" : "text"}
        />
      )}
    </Box>
  );
}

function typeIn(fields: Fields): string {
  const type = fields.get("type");
  return type?.kind === "text" ? type.text : "";
}
