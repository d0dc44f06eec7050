/*
 * Turns a JSON entry into a map of editable fields and back, and tells what is wrong with them.
 * `formOf` reads the members into leaves and nested groups and adds empty leaves from the type's
 * template; `withField` and `withOption` answer changed copies; `entryOf` writes the result. Each
 * leaf that was read remembers its value and the text it was shown as, so whatever still has that
 * text is written back exactly. Text in a form may be invalid for a while, so `hasFault` has to be
 * false before `entryOf` can be relied on not to throw.
 */
import { isJsonList, isJsonNumber, isJsonObject, type Json, type JsonObject } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import type { Translations } from "../../../core/localization/translations.ts";
import { isCompleted, switchesOf } from "../json_editor/member_options.ts";
import { outboundTemplates } from "../json_editor/outbound_templates.ts";
import { textIn } from "./config_entries.ts";

/** A member of an entry while the user edits it. */
export type Field = Leaf | Group;

/**
 * The kind is fixed when the leaf is made and decides how its text is checked and written; typing
 * never changes it.
 */
export interface Leaf {
  readonly kind: "text" | "number" | "flag" | "texts" | "numbers" | "json" | "locked";
  /** Lists have one item a line, flags are "true" or "false". */
  readonly text: string;
  /** What was read, and stays just so until the text is another; none when the entry lacks the member. */
  readonly stored: { readonly value: Json; readonly text: string } | undefined;
}

export interface Group {
  readonly kind: "group";
  readonly fields: Fields;
}
export type Fields = ReadonlyMap<string, Field>;

/** Names from the outside in. */
export type FieldPath = readonly string[];

const templateOf = (type: string): JsonObject => outboundTemplates.get(type) ?? new Map();

export const formOf = (entry: JsonObject): Fields => fieldsFor(textIn(entry, "type"), fieldsOf(entry));

/** What entries of this type have, and whatever else this one has. */
export function fieldsFor(type: string, fields: Fields): Fields {
  // Empty leaves that another type's template brought are dropped here. Stored members stay even
  // when their text was cleared, as do groups.
  const own = [...fields].filter(([, field]) => field.kind === "group" || field.stored || field.text !== "");
  // Groups of the template aren't offered as empty fields, but their names still take part in the
  // order below.
  const template = [...templateOf(type)].filter(([, sample]) => !isGroup(sample));
  const missing = template.map(([name, sample]) => [name, emptyLeaf(sample)] as const);
  // Later pairs win, so a field of the entry replaces the empty one of the same name.
  const known = new Map<string, Field>([["tag", emptyLeaf("")], ...missing, ...own]);
  const names = new Set(["type", "tag", ...templateOf(type).keys(), ...known.keys()]);
  return new Map([...names].flatMap((name) => (known.has(name) ? [[name, known.get(name) as Field]] : [])));
}

const fieldsOf = (members: JsonObject): Fields =>
  new Map(Array.from(members, ([name, value]) => [name, fieldOf(value)]));

function fieldOf(value: Json): Field {
  const [kind, text] = leafOf(value);
  // An encrypted value is an object with members too, and must not be opened as a group.
  return isGroup(value) && kind !== "locked"
    ? { kind: "group", fields: fieldsOf(value) }
    : { kind, text, stored: { value, text } };
}

/** An object without members is a text: as a group it could never get any. */
const isGroup = (value: Json): value is JsonObject => isJsonObject(value) && value.size > 0;

function leafOf(value: Json): readonly [Leaf["kind"], string] {
  if (typeof value === "string") return ["text", value];
  if (typeof value === "boolean") return ["flag", String(value)];
  if (isJsonNumber(value)) return ["number", value.digits];
  if (isJsonObject(value) && value.has("_enc")) return ["locked", ""];
  if (isJsonList(value)) {
    // An item with a line break would fall apart into two when the lines are split again, so such
    // a list is edited as JSON.
    const isLine = (item: Json) => typeof item === "string" && !item.includes("\n");
    // An empty list also ends up here, as `every` holds for no items: its text is empty and its
    // kind is "texts".
    if (value.every(isLine)) return ["texts", value.join("\n")];
    if (value.every(isJsonNumber)) return ["numbers", value.map(({ digits }) => digits).join("\n")];
  }
  return ["json", writeJson(value, 2)];
}

const emptyLeaf = (sample: Json): Leaf => ({ kind: leafOf(sample)[0], text: "", stored: undefined });

/** What takes the place of an encrypted value that the user wants to write anew. */
export function replacementOf(type: string, [name = "", ...rest]: FieldPath): Leaf {
  // Templates are consulted only for members at the top; a nested member becomes plain text.
  const sample = (rest.length === 0 && templateOf(type).get(name)) || "";
  // Having a stored value makes the field count as present: left blank, a text is written as ""
  // and a needed one is reported.
  return { ...emptyLeaf(sample), stored: { value: "", text: "" } };
}

/** Without a field that member is removed. */
export function withField(fields: Fields, [name = "", ...rest]: FieldPath, field: Field | undefined): Fields {
  const before = fields.get(name);
  // Only the groups along the path are copied. A group that loses its last member stays, and is
  // written as an empty object.
  const next =
    before?.kind === "group" && rest.length > 0 ? { ...before, fields: withField(before.fields, rest, field) } : field;
  if (next) return new Map(fields).set(name, next);
  return new Map([...fields].filter(([other]) => other !== name));
}

/** What `withMembers` does to JSON. A form may hold texts that aren't JSON yet, and keeps them. */
export function withOption(fields: Fields, option: JsonObject): Fields {
  const added = Array.from(
    fieldsOf(option),
    ([name, field]) => [name, isCompleted(name) ? completed(fields.get(name), field) : field] as const,
  );
  // Switches come last because merging keeps the entry's own `enabled: false`, which would leave
  // the added option without effect.
  return switchesOf(option).reduce<Fields>(turnedOn, new Map([...fields, ...added]));
}

function turnedOn(fields: Fields, [name, ...rest]: FieldPath): Fields {
  if (name === undefined) return new Map(fields).set("enabled", fieldOf(true));
  const group = fields.get(name);
  // Where there is no group, such as an encrypted `tls`, nothing can be switched on and the fields
  // stay as they are.
  return group?.kind === "group"
    ? new Map(fields).set(name, { ...group, fields: turnedOn(group.fields, rest) })
    : fields;
}

function completed(own: Field | undefined, sample: Field): Field {
  if (own?.kind === "group" && sample.kind === "group") {
    const members = Array.from(
      sample.fields,
      ([name, field]) => [name, completed(own.fields.get(name), field)] as const,
    );
    return { kind: "group", fields: new Map([...own.fields, ...members]) };
  }
  // Blank text, `{}` and `null` hold nothing worth keeping, so the sample takes their place. Any
  // other JSON, even unfinished, is kept.
  const isLacking = !own || (own.kind === "json" && ["", "{}", "null"].includes(own.text.trim()));
  return isLacking ? sample : own;
}

/** The entry as the form has it now; its members keep their order. */
export function entryOf(fields: Fields, before: JsonObject): JsonObject {
  const members = membersOf(fields);
  // Names from before come first, so the order of the form doesn't move members of the entry; new
  // ones follow at the end.
  const names = new Set([...before.keys(), ...members.keys()]);
  return new Map([...names].flatMap((name) => (members.has(name) ? [[name, members.get(name) as Json]] : [])));
}

const membersOf = (fields: Fields): JsonObject =>
  new Map(
    [...fields].flatMap(([name, field]) => {
      const value = field.kind === "group" ? membersOf(field.fields) : writtenOf(field);
      return value === undefined ? [] : [[name, value]];
    }),
  );

function writtenOf({ kind, text, stored }: Leaf): Json | undefined {
  // A blank number or JSON field removes its member, as neither can be empty. A blank text or list
  // that was stored goes on as "" or [].
  if (text.trim() === "" && (kind === "number" || kind === "json" || !stored)) return undefined;
  // Must come before any parsing or trimming: it gives back `443.0`, blanks and encrypted values
  // untouched.
  if (text === stored?.text) return stored.value;
  const lines = text.split("\n").filter((line) => line.trim() !== "");
  const before = new Set(stored?.text.split("\n")); // the tags in a group's list may end in blanks
  switch (kind) {
    case "number":
      return { digits: text.trim() };
    case "flag":
      return text === "true";
    case "texts":
      return lines.map((line) => (before.has(line) ? line : line.trim()));
    case "numbers":
      return lines.map((line) => ({ digits: line.trim() }));
    case "json":
      // Throws on text that isn't JSON; `faultOf` reports that beforehand.
      return parseJson(text);
    default:
      return text.trim();
  }
}

export interface Check {
  readonly t: Translations;
  /** The tags of all other entries. */
  readonly takenTags: ReadonlySet<string>;
}

/** What is wrong with a field, in the user's language. */
export function faultOf({ kind, text, stored }: Leaf, path: FieldPath, { t, takenTags }: Check): string | undefined {
  const texts = t.pages.configEditor;
  const name = path.length === 1 ? path[0] : undefined;
  // Only members at the top can be needed. Apart from the tag, they are needed only if the entry
  // had them.
  const isNeeded = name === "tag" || (stored && /^(?:server|server_port|uuid)$/.test(name ?? ""));
  // An encrypted value has an empty text, so it must leave before the check for blanks.
  if (kind === "locked") return undefined;
  if (text.trim() === "") return isNeeded ? texts.required : undefined;
  // Compares the tag as `writtenOf` will write it: untouched with its blanks, otherwise trimmed.
  if (name === "tag" && takenTags.has(text === stored?.text ? text : text.trim())) return texts.tagTaken;
  if (kind === "json") return jsonFault(text, t);
  const numbers = kind === "number" ? [text] : kind === "numbers" ? text.split("\n").filter((line) => line.trim()) : [];
  if (!numbers.every(isNumber)) return texts.invalidNumber;
  const [min, max] = [1, 65_535];
  const isOutside = name === "server_port" && kind === "number" && !(Number(text) >= min && Number(text) <= max);
  return isOutside ? texts.outOfRange({ min, max }) : undefined;
}

export const hasFault = (fields: Fields, check: Check, path: FieldPath = []): boolean =>
  [...fields].some(([name, field]) =>
    field.kind === "group"
      ? hasFault(field.fields, check, [...path, name])
      : faultOf(field, [...path, name], check) !== undefined,
  );

/** What is wrong with an entry's JSON. */
export const entryFault = (text: string, t: Translations): string | undefined =>
  jsonFault(text, t) ?? (isJsonObject(parseJson(text)) ? undefined : t.pages.configEditor.invalidFormat);

function jsonFault(text: string, t: Translations): string | undefined {
  try {
    parseJson(text);
    return undefined;
  } catch (error) {
    return t.pages.configEditor.invalidJson({ error: (error as Error).message });
  }
}

/**
 * The number syntax of JSON with blanks around it: "-1.5e3" passes, while "007", "+1" and ".5"
 * don't.
 */
const isNumber = (text: string) => /^\s*-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?\s*$/.test(text);
