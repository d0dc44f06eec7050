/*
 * Draws the search box of the tree editor with its result count and the buttons for the next and
 * previous hit. Each change of the text goes to `editor.onSearch`, which searches after a delay,
 * and the number of hits comes back through `count`.
 */
import NextIcon from "@mui/icons-material/KeyboardArrowDownRounded";
import PreviousIcon from "@mui/icons-material/KeyboardArrowUpRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import InputBase from "@mui/material/InputBase";
import Tooltip from "@mui/material/Tooltip";
import type { JsonEditorState } from "./json_editor_state.ts";

/**
 * The field keeps its own text and takes `editor.search` only when it is mounted, so a search
 * survives a change to the text view and back.
 */
export function SearchField({ editor, count }: { editor: JsonEditorState; count: number | undefined }) {
  // An undefined `count` means no search and leaves the status empty, while a search without hits
  // shows `0 results`.
  return (
    <Box sx={group}>
      <span role="status">{count !== undefined && `${count} results`}</span>
      <InputBase
        placeholder="Search"
        defaultValue={editor.search}
        startAdornment={<SearchIcon fontSize="small" />}
        onChange={({ target }) => editor.onSearch(target.value)}
        slotProps={{ input: { "aria-label": "Search", autoCapitalize: "none", autoCorrect: "off", spellCheck: false } }}
        sx={{ flex: "0 1 124px", gap: 0.5, color: "inherit", fontFamily: "monospace" }}
      />
      <Tooltip title="Next">
        <IconButton color="inherit" onClick={() => editor.onSearchAction("next")}>
          <NextIcon />
        </IconButton>
      </Tooltip>
      <Tooltip title="Previous">
        <IconButton color="inherit" onClick={() => editor.onSearchAction("prev")}>
          <PreviousIcon />
        </IconButton>
      </Tooltip>
    </Box>
  );
}

/** On a narrow screen it has a line of its own. */
const group = {
  display: "flex",
  alignItems: "center",
  gap: 1,
  "@container (max-width: 42em)": { order: 1, flexBasis: "100%", "& .MuiInputBase-root": { flexGrow: 1, order: -1 } },
};
