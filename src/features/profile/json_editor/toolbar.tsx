/*
 * Draws the bar of the config editor: a button for changing between tree and text, the actions
 * that fit the current view, and copying. What it shows follows `editor.state`; taps call methods
 * of `JsonEditorState`, whose next state comes back through the same subject. The menu itself is
 * left to whoever passes `openMenu`.
 */
import ArrowDropDownIcon from "@mui/icons-material/ArrowDropDownRounded";
import CollapseIcon from "@mui/icons-material/CompressRounded";
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import ExpandIcon from "@mui/icons-material/ExpandRounded";
import FormatIcon from "@mui/icons-material/FormatAlignLeftRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import type { ComponentType } from "react";
import { useSubject } from "../../../core/widget/use_subject.ts";
import { useCopy } from "../../common/widget/use_copy.ts";
import type { OpenMenu } from "./editor_menu.tsx";
import type { JsonEditorState } from "./json_editor_state.ts";
import { SearchField } from "./search_field.tsx";

interface Props {
  editor: JsonEditorState;
  openMenu: (menu: OpenMenu) => void;
}

export function Toolbar({ editor, openMenu }: Props) {
  const state = useSubject(editor.state);
  const [, copy] = useCopy();
  const choice = (name: string, view: typeof state.editor) => ({
    name,
    isSelected: state.editor === view,
    // Picking a view first takes over text that was typed but not yet parsed; changing to text
    // also writes the document out afresh.
    onPick: () => editor.changeEditor(view),
  });
  // Copying takes the document from the editor state and not from the screen, so collapsed parts
  // are included.
  return (
    <Box sx={bar}>
      Config Editor:
      <Tooltip title="Change editor">
        <Button
          color="inherit"
          aria-haspopup="menu"
          onClick={({ currentTarget }) =>
            openMenu({ anchor: currentTarget, groups: [[choice("Tree", "tree"), choice("Text", "text")]] })
          }
          sx={{ px: 0.75, fontSize: "1rem" }}
        >
          {state.editor}
          <ArrowDropDownIcon />
        </Button>
      </Tooltip>
      <Box sx={{ flexGrow: 1 }} />
      {state.editor === "text" ? (
        <Action name="Format" icon={FormatIcon} onTap={() => editor.format()} />
      ) : (
        <>
          <SearchField editor={editor} count={state.hits?.length} />
          <Action name="Expand All" icon={ExpandIcon} onTap={() => editor.expandAll()} />
          <Action name="Collapse All" icon={CollapseIcon} onTap={() => editor.collapseAll()} />
        </>
      )}
      <Action name="Copy" icon={CopyIcon} onTap={() => copy(editor.copyData())} />
    </Box>
  );
}

/**
 * The icon has no text, so `name` is both the tooltip and, through MUI's `Tooltip`, the button's
 * accessible name.
 */
function Action({ name, icon: Icon, onTap }: { name: string; icon: ComponentType; onTap: () => void }) {
  return (
    <Tooltip title={name}>
      <IconButton color="inherit" onClick={onTap}>
        <Icon />
      </IconButton>
    </Tooltip>
  );
}

/**
 * Wrapping lets the search field move to a line of its own when the bar is narrow.
 */
const bar = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  paddingInline: "12px 0",
  bgcolor: "primaryContainer",
  color: "onPrimaryContainer",
  typography: "bodyMedium",
};
