import AddIcon from "@mui/icons-material/AddRounded";
import JsonIcon from "@mui/icons-material/DataObjectRounded";
import DnsIcon from "@mui/icons-material/DnsRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useEffect, useRef } from "react";
import type { JsonObject } from "../../../core/json/json.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { EmptyState } from "../../../core/widget/empty_state.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import {
  type EntryList,
  entriesIn,
  entryLists,
  pathOf,
  type Rename,
  renameOf,
  textIn,
  withEdited,
  withEntry,
  withMoved,
  withoutEntry,
  writeConfig,
} from "./config_entries.ts";
import { EntryRow, titleOf } from "./entry_row.tsx";
import { newEntry } from "./new_entry.ts";
import { useConfigDocument } from "./use_config_document.ts";

interface Props {
  /** JSON. */
  config: string;
  /** Is given the whole configuration after each change, and is told when that renamed or removed a proxy. */
  onChanged: (config: string, rename?: Rename) => void;
}

/** The proxies of a configuration. The list scrolls with the page that it lies in. */
export function ConfigEditor({ config, onChanged }: Props) {
  const t = useTranslations();
  const texts = t.pages.configEditor;
  const app = useContainer();
  const dialogs = app.read(dialogNotifierProvider);
  const { value, error = texts.notAnObject, change } = useConfigDocument(config, onChanged);
  const isOpen = useIsOpen();
  if (!value) return <Typography sx={{ p: 2 }}>{texts.loadFailed({ error })}</Typography>;

  const tagsBeside = (entry?: JsonObject) =>
    new Set(
      entryLists
        .flatMap((list) => entriesIn(value, list).filter((other) => other !== entry))
        .map((other) => textIn(other, "tag")),
    );

  const add = async () => {
    const protocol = await dialogs._show(() => import("./protocol_picker_dialog.tsx"), {});
    if (!protocol) return;
    const takenTags = tagsBeside();
    const { type, list } = protocol;
    const props = { entry: newEntry(type, takenTags), isNew: true, list, takenTags };
    const entry = await dialogs._show(() => import("./proxy_editor_page.tsx"), props, "FullScreenFrame");
    if (entry) change((now) => withEntry(now, list, entry));
  };
  const edit = async (list: EntryList, entry: JsonObject) => {
    const props = { entry, list, takenTags: tagsBeside(entry) };
    const edited = await dialogs._show(() => import("./proxy_editor_page.tsx"), props, "FullScreenFrame");
    if (!edited) return;
    keepRow(entry, edited);
    change((now) => withEdited(now, entry, edited), renameOf(entry, edited));
  };
  const remove = (list: EntryList, entry: JsonObject) => {
    const entries = entriesIn(value, list);
    const [, index] = pathOf(value, entry) ?? [];
    const neighbour = entries[entries.indexOf(entry) + 1] ?? entries.at(-2);
    if (neighbour) keepRow(entry, neighbour);
    change((now) => withoutEntry(now, entry), { from: textIn(entry, "tag"), to: null });
    app.read(inAppNotificationControllerProvider).showSuccessToast(texts.removed({ name: titleOf(entry) }), {
      label: t.common.undo,
      onTap: () => isOpen.current && change((now) => withEntry(now, list, entry, index as number)),
    });
  };
  const editAsJson = async () => {
    const page = () => import("./config_json_page.tsx");
    const edited = await dialogs._show(page, { config: writeConfig(value) }, "FullScreenFrame");
    if (edited) change(() => edited);
  };

  const lists = entryLists.map((list) => ({ list, entries: entriesIn(value, list) }));
  const isEmpty = lists.every(({ entries }) => entries.length === 0);
  return (
    <>
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1, pt: 3 }}>
        <Button variant="tonal" startIcon={<AddIcon />} onClick={add}>
          {texts.addProxy}
        </Button>
        <Button startIcon={<JsonIcon />} onClick={editAsJson}>
          {texts.editAsJson}
        </Button>
      </Box>
      {isEmpty && <EmptyState icon={<DnsIcon />} title={texts.emptyTitle} message={texts.emptyBody} />}
      {lists.map(
        ({ list, entries }) =>
          entries.length > 0 && (
            <Box key={list} component="section">
              <Typography variant="titleSmall" component="h2" color="primary" sx={{ px: 2, pt: 3, pb: 1 }}>
                {list === "outbounds" ? texts.proxies : texts.endpoints}
              </Typography>
              <LazyList
                items={entries}
                keyOf={rowOf}
                rowHeight={72}
                gap={8}
                onMove={(from, to) =>
                  change((now) => withMoved(now, entries[from] as JsonObject, entries[to] as JsonObject))
                }
              >
                {(entry, dragHandle) => (
                  <EntryRow
                    entry={entry}
                    dragHandle={dragHandle}
                    onEdit={() => edit(list, entry)}
                    onRemove={() => remove(list, entry)}
                  />
                )}
              </LazyList>
            </Box>
          ),
      )}
    </>
  );
}

function useIsOpen() {
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return isOpen;
}

const rows = new WeakMap<JsonObject, string>();
let lastRow = 0;

function rowOf(entry: JsonObject): string {
  const row = rows.get(entry) ?? `${++lastRow}`;
  rows.set(entry, row);
  return row;
}

/** The row of one entry shows another one from now on, and keeps the focus. */
function keepRow(before: JsonObject, after: JsonObject) {
  rows.set(after, rowOf(before));
  rows.delete(before); // which may come back
}
