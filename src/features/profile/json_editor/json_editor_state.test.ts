/*
 * Tests `JsonEditorState` without any component, through the calls that the interface makes. Each
 * test opens a document with `open`, which collects the reported values as compact JSON, and moves
 * a fake clock past the wait of 500 ms that both reports and searches have.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { jsonAt } from "../../../core/json/edit_json.ts";
import type { Json, JsonPath } from "../../../core/json/json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { JsonEditorState } from "./json_editor_state.ts";
import { pathOf, visibleRows } from "./json_tree.ts";
import { nodeMenu } from "./node_menu.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function open(json: string) {
  const reported: string[] = [];
  const editor = new JsonEditorState(json, (value) => reported.push(writeJson(value)));
  const { state } = editor;
  return {
    editor,
    reported,
    /** The rows that can be scrolled to, from the top. */
    rows: () => visibleRows(state.value.data, state.value.expandedObjects).map((row) => pathOf(row).join(".")),
    // Picks from the menu that the user would see for this value. The cast hides a missing choice,
    // so the name must be one that the menu offers there.
    pick(path: JsonPath, name: string) {
      const { groups } = nodeMenu(jsonAt(state.value.data, path) as Json, path);
      const choice = groups.flat().find((choice) => choice.name === name);
      editor.onSelected(path, choice as NonNullable<typeof choice>);
    },
  };
}

test("edits of the tree are reported together, a moment after the last one", () => {
  // A plain JavaScript object would move the key 9 to the front and write 1.0 as 1, so the
  // expected text also checks that order and number form survive.
  const { editor, reported, pick } = open('{"outbounds":[{"a":1,"b":2}],"9":1.0}');
  editor.onValueChanged(["outbounds", 0, "a"], "x");
  // The edits that follow at 499 ms start the wait anew: nothing is reported at 998 ms, and one
  // report with all of them comes at 999 ms.
  vi.advanceTimersByTime(499);
  pick(["outbounds", 0], "quic");
  // Adds an empty string named `new_key_added`, which the next call renames.
  pick(["outbounds", 0], "String");
  editor.onKeyChanged(["outbounds", 0, "new_key_added"], "c");
  pick(["outbounds"], "trojan");
  pick(["outbounds", 1, "password"], "Delete");
  vi.advanceTimersByTime(499);
  expect(reported).toEqual([]);
  vi.advanceTimersByTime(1);
  const added = '{"type":"trojan","tag":"trojan-out","server":"127.0.0.1","server_port":1080}';
  expect(reported).toEqual([`{"outbounds":[{"a":"x","b":2,"transport":{"type":"quic"},"c":""},${added}],"9":1.0}`]);
});

test("a name that is taken is refused, and the user still hears of a change before it is lost", () => {
  const { editor, reported } = open('{"a":1,"b":2}');
  expect(editor.onKeyChanged(["a"], "a")).toBe(true);
  // `read` delivers a waiting report without the clock moving. None waits here, as a name that
  // stays the same is no change.
  editor.read();
  expect(reported).toEqual([]);
  expect(editor.onKeyChanged(["a"], "b")).toBe(false);
  editor.read();
  expect(reported).toEqual(['{"a":1,"b":2}']);
});

test("a text counts once it parses, and none that was typed is lost", () => {
  const { editor, reported } = open('{"a":1}');
  const type = (text: string) => editor.parseData(() => text);
  const read = () => writeJson(editor.read());
  editor.changeEditor("text");
  type('{"a":2}');
  expect(read()).toBe('{"a":2}');
  // The 3 never counts: the next text replaces it within the wait and doesn't parse, so the tree
  // goes back to 2.
  type('{"a":3}');
  type('{"a":');
  vi.advanceTimersByTime(500);
  expect(reported).toEqual(['{"a":2}']);
  expect(read).toThrow("Unexpected end");
  editor.changeEditor("tree");
  expect(read()).toBe('{"a":2}');

  editor.changeEditor("text");
  type("{");
  editor.format();
  expect(editor.state.value.shownText.text).toBe('{\n  "a": 2\n}');
  expect(read()).toBe('{"a":2}');
  // Leaving the text view takes over the text without the wait, so the rename works on 4.
  type('{"a":4}');
  editor.changeEditor("tree");
  editor.onKeyChanged(["a"], "b");
  expect(read()).toBe('{"b":4}');

  editor.changeEditor("text");
  type('{"a":5}');
  expect(editor.copyData()).toBe('{\n "a": 5\n}');
});

test("the search goes around through members by name or text, and opens what they lie in", () => {
  // Only members of objects are hits: `Tag` by its name and `b` by its text, but not the list item
  // "tag".
  const { editor, rows } = open('{"x":[{"Tag":1,"n":12}],"outbounds":["tag"],"y":{"z":{"b":"a tag"}}}');
  const { state } = editor;
  const shown = () => state.value.target?.path.join(".");
  expect(rows()).toEqual(["", "x", "outbounds", "outbounds.0", "y"]);
  editor.onSearch("tAg");
  vi.advanceTimersByTime(500);
  expect(state.value.hits).toHaveLength(2);
  expect(shown()).toBe("x.0.Tag");
  editor.onSearchAction("prev");
  expect(shown()).toBe("y.z.b");
  editor.onSearchAction("next");
  expect(shown()).toBe("x.0.Tag");
  expect(rows()).toEqual(["", "x", "x.0", "x.0.Tag", "x.0.n", "outbounds", "outbounds.0", "y", "y.z", "y.z.b"]);

  // The 12 in the document is a number, and only strings are searched. An empty list means that
  // nothing was found, undefined that there is no search.
  editor.onSearch("12");
  vi.advanceTimersByTime(500);
  editor.onSearchAction("next");
  expect(state.value.hits).toEqual([]);
  editor.onSearch("");
  vi.advanceTimersByTime(500);
  expect(state.value.hits).toBeUndefined();
});

test("when an entry goes, the others stay open or closed as they were", () => {
  const entry = '{"tls":{"a":1}}';
  const { editor, rows, pick } = open(`{"outbounds":[${Array(12).fill(entry)}]}`);
  // Once entry 1 is gone, entry 11 is number 10 and must still be open along with its `tls`, while
  // the entry that moves up to 1 stays closed.
  for (const path of [[1], [11], [11, "tls"]]) editor.toggle(["outbounds", ...path]);
  pick(["outbounds", 1], "Delete");
  expect(rows().filter((row) => row.includes("tls"))).toEqual(["outbounds.10.tls", "outbounds.10.tls.a"]);
});
