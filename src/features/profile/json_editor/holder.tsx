/*
 * Renders one row of the JSON tree and turns what the user does there into calls on the
 * `JsonEditorState`, made with the path of the row. Objects and lists get an arrow and a summary,
 * other values a cell to edit them in. Menus aren't drawn here: the row only describes them and
 * hands them to `openMenu`. The row is memoised with a comparison of its own, so that an edit
 * doesn't render rows that show the same as before.
 */
import AbcIcon from "@mui/icons-material/AbcRounded";
import AddIcon from "@mui/icons-material/AddRounded";
import ArrowDropDownIcon from "@mui/icons-material/ArrowDropDownRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import ChevronRightIcon from "@mui/icons-material/ChevronRightRounded";
import ObjectIcon from "@mui/icons-material/DataObjectRounded";
import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import ExpandMoreIcon from "@mui/icons-material/ExpandMoreRounded";
import ListIcon from "@mui/icons-material/FormatListBulletedRounded";
import MoreIcon from "@mui/icons-material/MoreHorizRounded";
import NumberIcon from "@mui/icons-material/NumbersRounded";
import ButtonBase from "@mui/material/ButtonBase";
import Checkbox from "@mui/material/Checkbox";
import { memo } from "react";
import { isJsonNumber, type Json, type JsonPath } from "../../../core/json/json.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { sameValue } from "../../../core/utils/same_value.ts";
import type { OpenMenu } from "./editor_menu.tsx";
import type { JsonEditorState } from "./json_editor_state.ts";
import { isParent, keyPathOf, pathOf, type TreeRow } from "./json_tree.ts";
import { type NodeChoice, nodeMenu } from "./node_menu.ts";
import { rowSummary, textForm } from "./row_summary.ts";
import { TextCell } from "./text_cell.tsx";
import { typedValue } from "./typed_value.ts";
import { valueChoices } from "./value_choices.ts";

interface Props {
  row: TreeRow;
  editor: JsonEditorState;
  isHit: boolean;
  /**
   * Reaches only the cell of a name that can be changed, so it has no effect on list items or on
   * the whole.
   */
  isNew: boolean;
  openMenu: (menu: OpenMenu) => void;
}

/** One row of the tree: its menu, its name and its value. */
export const Holder = memo(function Holder({ row, editor, isHit, isNew, openMenu }: Props) {
  const { key, value, isExpanded } = row;
  // Empty for the whole document, whose menu button is therefore disabled and blank. The length
  // also sets the indent: a path of two steps gives 18 * 3 = 54 pixels.
  const path = pathOf(row);
  const name = String(key);
  const app = useContainer();
  /** Neither the whole nor an item of a list has a name that could be changed. */
  const isFixed = typeof key === "number" || path.length === 0;
  // A false from `onKeyChanged` means that another member has this name already, and the toast
  // tells the user why the edit didn't go through. Keeping the present name counts as success.
  const rename = (text: string) => {
    if (editor.onKeyChanged(path, text)) return;
    app.read(inAppNotificationControllerProvider).showErrorToast(`The key “${text}” already exists`);
  };
  const toggle = () => editor.toggle(path);
  // A name that can be changed needs clicks for its own cell, so only a fixed label opens or
  // closes the row when it is clicked. For the others the arrow does that.
  const label = isFixed ? (
    <span className={isHit && isParent(value) ? "index hit" : "index"}>{name}</span>
  ) : (
    <TextCell label="Key" text={name} isNew={isNew} isHit={isHit} widest={20} onChanged={rename} />
  );
  return (
    <>
      <ButtonBase
        className="menu"
        aria-label={`Add new object: ${name}`}
        title="Add new object"
        disabled={path.length === 0}
        onClick={({ currentTarget }) => {
          // Worked out at the click rather than while rendering, so that rows whose menu stays
          // closed don't pay for it.
          const { header, groups } = nodeMenu(value, path);
          openMenu({
            anchor: currentTarget,
            header: header && (
              <>
                <AddIcon fontSize="small" />
                {header}
              </>
            ),
            groups: groups.map((group) =>
              group.map((choice) => ({
                name: choice.name,
                icon: icons[choice.kind],
                isCode: choice.kind === "template" || choice.kind === "members",
                onPick: () => editor.onSelected(path, choice),
              })),
            ),
          });
        }}
      >
        {path.length > 0 && <MoreIcon sx={{ fontSize: 16 }} />}
      </ButtonBase>
      <span style={{ width: 18 * (path.length + 1) }} />
      {isParent(value) ? (
        <>
          <ButtonBase className="arrow" aria-label={name} aria-expanded={isExpanded} onClick={toggle}>
            {isExpanded ? <ExpandMoreIcon fontSize="small" /> : <ChevronRightIcon fontSize="small" />}
          </ButtonBase>
          {/* biome-ignore lint/a11y/noStaticElementInteractions: the arrow does the same for the keyboard */}
          {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above */}
          <span className="label" onClick={isFixed ? toggle : undefined}>
            {label}
            {rowSummary(value, isExpanded)}
          </span>
        </>
      ) : (
        <>
          <span className="noArrow" />
          {label}
          <span className="colon">:</span>
          <ValueCell path={path} value={value} editor={editor} openMenu={openMenu} />
        </>
      )}
    </>
  );
}, looksSame);

/** Every edit makes new rows. */
function looksSame({ row: before, ...props }: Props, { row, ...next }: Props) {
  // The row objects are new after an edit, so what they hold is compared instead. `value` is
  // compared by identity, which is quick even for a large subtree. The remaining props arrive in
  // two fresh rest objects, which would never be identical, hence `sameValue`.
  return (
    before.key === row.key &&
    before.value === row.value &&
    before.isExpanded === row.isExpanded &&
    sameValue(props, next)
  );
}

interface ValueProps extends Pick<Props, "editor" | "openMenu"> {
  path: JsonPath;
  value: Json;
}

/**
 * Picks the control for a value that has no children. The place in the document decides first,
 * then the type: known choices give a menu, a boolean gives a checkbox and the rest a text cell. A
 * boolean at a place with choices therefore gets the menu.
 */
function ValueCell({ path, value, editor, openMenu }: ValueProps) {
  // The whole document has no last key and is called "config". An index of 0 is kept, since `??`
  // replaces only null and undefined.
  const name = String(path.at(-1) ?? "config");
  const place = keyPathOf(path);
  const choices = valueChoices[place];
  const text = textForm(value);
  // A present text that isn't among the choices is put in front of them, so that the menu can
  // still show it as selected: with the choices a and b and the text c it lists c, a, b.
  if (choices) {
    const hint = `Select ${place.replaceAll("config.outbounds", "")}`;
    return (
      <ButtonBase
        className="choice"
        aria-haspopup="menu"
        aria-label={`${hint}: ${text}`}
        onClick={({ currentTarget }) =>
          openMenu({
            anchor: currentTarget,
            groups: [
              (choices.includes(text) ? choices : [text, ...choices]).map((choice) => ({
                name: choice,
                icon: choice === text ? <CheckIcon fontSize="small" /> : <span style={{ width: 20 }} />,
                isCode: true,
                isSelected: choice === text,
                // A choice is passed on as a string. Picking the present one does nothing, so it
                // neither counts as an edit nor turns a value of another type into its text.
                onPick: () => choice !== text && editor.onValueChanged(path, choice),
              })),
            ],
          })
        }
      >
        {text || <span className="hint">{hint}</span>}
        <ArrowDropDownIcon fontSize="small" />
      </ButtonBase>
    );
  }
  if (typeof value === "boolean") {
    return (
      // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is one
      <label className="tick">
        <Checkbox
          size="small"
          checked={value}
          onChange={(_, isTicked) => editor.onValueChanged(path, isTicked)}
          slotProps={{ input: { "aria-label": name } }}
        />
        {text}
      </label>
    );
  }
  // The cell deals in text only. `typedValue` gets the old value and the path along with what was
  // typed, and its result is what the editor stores.
  return (
    <TextCell
      label={name}
      text={text}
      widest={isJsonNumber(value) ? 16 : 40}
      onChanged={(typed) => editor.onValueChanged(path, typedValue(typed, path, value))}
    />
  );
}

/**
 * The `Record` type asks for an icon for each kind, so a kind added to `NodeChoice` doesn't
 * compile until it has one here.
 */
const icons: Readonly<Record<NodeChoice["kind"], React.ReactNode>> = {
  template: <ObjectIcon fontSize="small" />,
  members: <ObjectIcon fontSize="small" />,
  string: <AbcIcon fontSize="small" />,
  num: <NumberIcon fontSize="small" />,
  bool: <CheckIcon fontSize="small" />,
  map: <ObjectIcon fontSize="small" />,
  list: <ListIcon fontSize="small" />,
  delete: <DeleteIcon fontSize="small" />,
};
