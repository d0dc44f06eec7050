import Box from "@mui/material/Box";
import {
  lazy,
  type Ref,
  Suspense,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import type { Json } from "../../../core/json/json.ts";
import { useSubject } from "../../../core/widget/use_subject.ts";
import { EditorMenu, type OpenMenu } from "./editor_menu.tsx";
import { JsonEditorState } from "./json_editor_state.ts";
import { Toolbar } from "./toolbar.tsx";
import { TreeView } from "./tree_view.tsx";

const TextView = lazy(() => import("./text_view.tsx"));

interface Props {
  /** Read once, when the editor opens. */
  json: string;
  /** Comes a moment after the last change. */
  onChanged: (value: Json) => void;
  /** Gives the value at once, with what was typed last; fails while the text doesn't parse. */
  ref?: Ref<Pick<JsonEditorState, "read">>;
}

/** Edits any JSON value, as a tree or as text, and fills its place. It reads from left to right in every language. */
export function JsonEditor({ json, onChanged, ref }: Props) {
  const latest = useRef(onChanged);
  useLayoutEffect(() => {
    latest.current = onChanged;
  });
  const [editor] = useState(() => new JsonEditorState(json, (value) => latest.current(value)));
  useEffect(() => () => editor.dispose(), [editor]);
  const frame = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => ({
    read() {
      frame.current?.querySelector<HTMLElement>("textarea:focus")?.blur(); // which has the cell pass on its text
      return editor.read();
    },
  }));

  const { editor: view, shownText, parseError } = useSubject(editor.state);
  const onTyped = useCallback((read: () => string) => editor.parseData(read), [editor]);
  const [menu, setMenu] = useState<OpenMenu>();
  return (
    <Box dir="ltr" ref={frame} sx={parseError ? { ...box, ...failed } : box}>
      <Toolbar editor={editor} openMenu={setMenu} />
      {view === "tree" ? (
        <TreeView editor={editor} openMenu={setMenu} />
      ) : (
        <Suspense>
          <TextView label="Text" shown={shownText} onTyped={onTyped} />
        </Suspense>
      )}
      <EditorMenu menu={menu} onClose={() => setMenu(undefined)} />
    </Box>
  );
}

const box = {
  flex: "1 1 0",
  display: "flex",
  flexDirection: "column",
  containerType: "inline-size",
  minWidth: 0,
  minHeight: 320, // with the keyboard open the page scrolls rather than the editor vanishes
  overflow: "hidden",
  borderRadius: 2,
  border: "1px solid",
  borderColor: "primary.main",
};
const failed = {
  borderWidth: 2,
  borderColor: "error.main",
  "& > :first-of-type": { borderBottom: "2px solid", borderColor: "error.main" },
};
