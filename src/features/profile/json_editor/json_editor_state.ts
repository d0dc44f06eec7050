import { BehaviorSubject } from "rxjs";
import { changeAt, insertAt, jsonAt, removeAt, renameAt, setAt } from "../../../core/json/edit_json.ts";
import { isJsonList, isJsonObject, type Json, type JsonPath } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { Delayed } from "./delayed.ts";
import { findMatchingKeys } from "./find_matching_keys.ts";
import { expandAllObjects, idOf, updateParentObjects, withoutItem } from "./json_tree.ts";
import { withMembers } from "./member_options.ts";
import type { NodeChoice } from "./node_menu.ts";
import { stringifyData } from "./stringify_data.ts";

type Editors = "tree" | "text";

interface State {
  readonly editor: Editors;
  /** The document; while a text doesn't parse, the last one that did. */
  readonly data: Json;
  /** What the text view begins with; an object, so that the same text can be put there again. */
  readonly shownText: { readonly text: string };
  readonly parseError: unknown;
  readonly expandedObjects: ReadonlySet<string>;
  /** None without a search. */
  readonly hits: readonly JsonPath[] | undefined;
  readonly hitKeys: ReadonlySet<string>;
  /** The member that was added last. It keeps its row when it gets its name: the user may already tap on its value. */
  readonly newMember: { readonly id: string; readonly row: string; readonly isNamed: boolean } | undefined;
  /** Where to scroll; an object, so that it can be asked for again. */
  readonly target: { readonly path: JsonPath; readonly isHit: boolean } | undefined;
}

const newKey = "new_key_added";

/** One document while it is edited, as a tree or as text. */
export class JsonEditorState {
  readonly state: BehaviorSubject<State>;
  readonly #onChanged: (value: Json) => void;
  readonly #change = new Delayed(500);
  readonly #searching = new Delayed(500);
  /** What is being searched for. */
  search = "";
  #hitIndex = 0;
  #added = 0;

  constructor(json: string, onChanged: (value: Json) => void) {
    this.#onChanged = onChanged;
    this.state = new BehaviorSubject<State>({
      editor: "tree",
      data: parseJson(json),
      shownText: { text: "" },
      parseError: undefined,
      expandedObjects: new Set([[], ["outbounds"], ["endpoints"]].map(idOf)),
      hits: undefined,
      hitKeys: new Set(),
      newMember: undefined,
      target: undefined,
    });
  }

  #set(changes: Partial<State>) {
    this.state.next({ ...this.state.value, ...changes });
  }

  /** The document with what was typed last; fails for a text that doesn't parse. */
  read(): Json {
    this.#change.runNow();
    const { editor, data, parseError } = this.state.value;
    if (editor === "text" && parseError) throw parseError;
    return data;
  }

  /** What goes onto the clipboard; while a text doesn't parse, the last one that did. */
  copyData(): string {
    this.#change.runNow();
    return writeJson(this.state.value.data, 1);
  }

  dispose(): void {
    this.#change.cancel();
    this.#searching.cancel();
  }

  changeEditor(editor: Editors): void {
    this.#change.runNow();
    if (editor === "text") this.format();
    this.#set({ editor });
  }

  // The text view

  /** Takes over a text that is being typed; `read` gives it once the user pauses. */
  parseData(read: () => string): void {
    this.#change.start(() => {
      let data: Json;
      try {
        data = parseJson(read());
      } catch (parseError) {
        return this.#set({ parseError });
      }
      this.#set({ data, parseError: undefined });
      this.#onChanged(data);
    });
  }

  /** Also brings a text that doesn't parse back to the last one that did. */
  format(): void {
    this.#change.runNow();
    this.#set({ shownText: { text: stringifyData(this.state.value.data) }, parseError: undefined });
  }

  // The tree view

  toggle(path: JsonPath): void {
    const expandedObjects = new Set(this.state.value.expandedObjects);
    const id = idOf(path);
    if (!expandedObjects.delete(id)) expandedObjects.add(id);
    this.#set({ expandedObjects });
  }

  expandAll(): void {
    this.#set({ expandedObjects: expandAllObjects(this.state.value.data) });
  }

  collapseAll(): void {
    this.#set({ expandedObjects: new Set() });
  }

  onSelected(path: JsonPath, choice: NodeChoice): void {
    const { data, expandedObjects } = this.state.value;
    if (choice.kind === "delete") {
      this.#edit(removeAt(data, path), { expandedObjects: withoutItem(expandedObjects, path) });
    } else if (choice.kind === "members") {
      this.#edit(changeAt(data, path, (node) => (isJsonObject(node) ? withMembers(node, choice.members) : node)));
    } else {
      const node = jsonAt(data, path);
      const added = [...path, isJsonList(node) ? node.length : newKey];
      const next = isJsonList(node) ? insertAt(data, added, choice.value) : setAt(data, added, choice.value);
      const newMember = { id: idOf(added), row: `new ${++this.#added}`, isNamed: false };
      this.#edit(next, { newMember, target: { path: added, isHit: false } });
    }
  }

  /** False when another member has that name; both stay as they are then. */
  onKeyChanged(path: JsonPath, name: string): boolean {
    const { data, newMember: last } = this.state.value;
    const renamed = renameAt(data, path, name);
    const isRenamed = renamed !== data;
    const id = idOf(isRenamed ? [...path.slice(0, -1), name] : path);
    const newMember = last?.id === idOf(path) ? { ...last, id, isNamed: true } : undefined;
    const isSame = name === path.at(-1);
    this.#set({ data: renamed, newMember });
    if (!isSame) this.callOnChanged(); // a refused name, too: the user is asked before they leave without it
    return isRenamed || isSame;
  }

  onValueChanged(path: JsonPath, value: Json): void {
    this.#edit(setAt(this.state.value.data, path, value));
  }

  #edit(data: Json, changes: Partial<State> = {}) {
    this.#set({ data, ...changes });
    this.callOnChanged();
  }

  callOnChanged(): void {
    this.#change.start(() => this.#onChanged(this.state.value.data));
  }

  // The search

  onSearch(text: string): void {
    this.search = text;
    this.#searching.start(() => {
      const hits = text ? findMatchingKeys(this.state.value.data, text) : undefined;
      this.#set({ hits, hitKeys: new Set(hits?.map((path) => String(path.at(-1)))) });
      this.scrollTo(0);
    });
  }

  onSearchAction(action: "next" | "prev"): void {
    this.scrollTo(this.#hitIndex + (action === "next" ? 1 : -1));
  }

  /** Goes around at both ends. */
  scrollTo(index: number): void {
    const { hits = [], expandedObjects } = this.state.value;
    this.#hitIndex = (index + hits.length) % hits.length || 0;
    const path = hits[this.#hitIndex];
    if (path) this.#set({ expandedObjects: updateParentObjects(expandedObjects, path), target: { path, isHit: true } });
  }
}
