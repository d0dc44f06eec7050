/*
 * Checks the way of an entry through the form and back: untouched entries come out unchanged,
 * typed text becomes JSON of the right kind, options are merged in, and faults are reported. An
 * entry is read from JSON text, turned into fields by `formOf`, changed at a path and written
 * again by `entryOf`. Where written texts are compared instead of parsed objects, the order of
 * members and the spelling of numbers count too. The last test covers the entries that `newEntry`
 * starts with.
 */
import { expect, test } from "vitest";
import { isJsonObject, type JsonObject } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { english } from "../../../core/localization/translations.ts";
import { withMembers } from "../json_editor/member_options.ts";
import { memberTemplates } from "../json_editor/outbound_templates.ts";
import {
  entryOf,
  type FieldPath,
  type Fields,
  faultOf,
  fieldsFor,
  formOf,
  type Leaf,
  replacementOf,
  withField,
  withOption,
} from "./entry_form.ts";
import { newEntry, protocols } from "./new_entry.ts";

const read = (text: string) => parseJson(text) as JsonObject;
/**
 * Goes down one group for each name: `["tls", "server"]` opens the group `tls` and takes `server`
 * from it. The path has to end at a field that exists, as the cast hides an undefined result from
 * the type checker.
 */
const leafAt = (fields: Fields, path: FieldPath): Leaf => {
  const [name = "", ...rest] = path;
  const field = fields.get(name);
  return field?.kind === "group" ? leafAt(field.fields, rest) : (field as Leaf);
};
/**
 * Only the text is replaced. The kind and `stored` are carried over, because `entryOf` needs both
 * to tell what the new text becomes.
 */
const type = (fields: Fields, path: FieldPath, text: string) =>
  withField(fields, path, { ...leafAt(fields, path), text });

// These hold what a plain round trip would change: as JavaScript numbers `443.0` and `1.50` would
// lose their zeros, and in a plain object the names `10` and `2` would move to the front in
// ascending order. The form itself lists type and tag first, which must not reach the written
// entry either.
test.each([
  '{"uuid":"1","tag":"A","type":"vless","server_port":443.0,"10":[1,"x"],"2":[1.50,2],"tls":{"utls":{},"alpn":[]}}',
  '{"type":"shadowsocks","tag":"A","password":"12345678","plugin":null,"server":{"_enc":"kenc://AbC"}}',
  '{"type":"openvpn-client","tag":"A","ca":["-----\\nx"],"tls":{"enabled":false}}',
])("an entry that is only looked at stays as it is: %s", (text) => {
  expect(writeJson(entryOf(formOf(read(text)), read(text)))).toBe(text);
});

test("what is typed becomes what the member was, or is in other entries of its type", () => {
  const entry = read(
    '{"type":"wireguard","tag":"A","server":{"_enc":"a"},"server_port":{"_enc":"b"},"mtu":1,"reserved":[1,2],"x":{},"z":["A ","B"]}',
  );
  let fields = formOf(entry);
  for (const name of ["server", "server_port"]) fields = withField(fields, [name], replacementOf("wireguard", [name]));
  for (const [name, text] of [
    ["server", " 51820 "],
    ["server_port", "51820"],
    ["mtu", ""],
    ["reserved", "3\n\n4"],
    ["workers", "2"],
    ["local_address", " 10.0.0.2/32 "],
    ["x", '{"y":[null]}'],
    ["z", "A \n C "],
  ] as const) {
    fields = type(fields, [name], text);
  }
  // `server` stays a string though digits were typed, while the same digits make `server_port` a
  // number. The cleared `mtu` is gone and the blank line in `reserved` is skipped. In `z` the line
  // "A " was there before and keeps its blank, but the new " C " is trimmed. `local_address` and
  // `workers` take their kinds from the template and go to the end.
  expect(writeJson(entryOf(fields, entry))).toBe(
    '{"type":"wireguard","tag":"A","server":"51820","server_port":51820,"reserved":[3,4],"x":{"y":[null]},"z":["A ","C"],"local_address":["10.0.0.2/32"],"workers":2}',
  );
});

test("another type brings its own fields, and drops none that were filled in", () => {
  const entry = read('{"type":"vless","tag":"A","uuid":"u"}');
  const fields = type(formOf(entry), ["type"], "trojan");
  // `uuid` comes last, since trojan's template lacks it and it is kept only for having a stored
  // value.
  expect([...fieldsFor("trojan", fields).keys()]).toEqual(["type", "tag", "server", "server_port", "password", "uuid"]);
});

// The entry's own values win over the template's, except for the switches an option needs:
// "reality" also turns on `tls` and `utls`, "tls" turns on nothing below itself. A null `tls`
// counts as lacking, an encrypted one stays closed, and "quic" replaces the whole transport so
// that the old path doesn't linger.
test.each([
  [
    "reality",
    { tls: { server_name: "a.example", alpn: ["h2"], utls: { fingerprint: "ios" }, reality: {} } },
    {
      tls: {
        enabled: true,
        server_name: "a.example",
        alpn: ["h2"],
        utls: { enabled: true, fingerprint: "ios" },
        reality: { enabled: true, public_key: "" },
      },
    },
  ],
  [
    "reality",
    { tls: { enabled: false, utls: { enabled: false }, reality: { enabled: false, public_key: "k" } } },
    { tls: { enabled: true, utls: { enabled: true }, reality: { enabled: true, public_key: "k" } } },
  ],
  [
    "tls",
    { tls: { enabled: false, insecure: true, utls: { enabled: false }, reality: { enabled: false } } },
    { tls: { enabled: true, insecure: true, utls: { enabled: false }, reality: { enabled: false } } },
  ],
  [
    "multiplex",
    { multiplex: { enabled: false, protocol: "yamux", brutal: { enabled: false } } },
    { multiplex: { enabled: true, protocol: "yamux", brutal: { enabled: false } } },
  ],
  ["reality", { tls: null }, { tls: { enabled: true, reality: { enabled: true } } }],
  ["reality", { tls: { _enc: "kenc://AbC" } }, { tls: expect.toSatisfy((it) => Object.keys(it).join() === "_enc") }],
  ["quic", { transport: { type: "ws", path: "/" } }, { transport: expect.toSatisfy((it) => !("path" in it)) }],
])("the option %s is added to %j, in the form and in the tree", (option, members, after) => {
  const entry = read(JSON.stringify({ type: "vless", tag: "A", ...members }));
  const template = memberTemplates["config.outbounds"]?.get(option) as JsonObject;
  const inForm = JSON.parse(writeJson(entryOf(withOption(formOf(entry), template), entry)));
  expect(inForm).toMatchObject(after);
  // Ties the two implementations together: a change to `withOption` needs its counterpart in
  // `withMembers`.
  expect(JSON.parse(writeJson(withMembers(entry, template)))).toEqual(inForm);
});

// " B" would be written as "B" and so collides, while the untouched "B " is written with its blank
// and differs from "B". "0x50" is refused although `Number` would read it as 80.
test.each([
  [["tag"], " ", "Required"],
  [["tag"], " B", "Another proxy already has this name."],
  [["tag"], "B ", undefined], // as it was
  [["server"], "", "Required"],
  [["uuid"], "", undefined], // this entry never had one
  [["server_port"], "", "Required"],
  [["server_port"], "70000", "Between 1 and 65535"],
  [["server_port"], "0x50", "Enter a number"],
  [["packets"], "1\nx", "Enter a number"],
  [["tls", "server"], "", undefined],
  [["headers"], "{", "Not valid JSON: Unexpected end in line 1, column 2"],
])("%j can't be %j", (path, text, fault) => {
  const entry = read(
    '{"type":"vless","tag":"B ","server":"s","server_port":1,"packets":[1],"tls":{"server":"s"},"headers":{}}',
  );
  const fields = type(formOf(entry), path, text);
  expect(faultOf(leafAt(fields, path), path, { t: english, takenTags: new Set(["B"]) })).toBe(fault);
});

test("a new entry has a free name and nobody's secrets", () => {
  const taken = new Set(["hy2-out", "hy2-out (2)"]);
  expect(writeJson(newEntry("hysteria2", taken))).toBe(
    '{"type":"hysteria2","tag":"hy2-out (3)","server":"","server_port":1080,"up_mbps":100,"down_mbps":100,' +
      '"obfs":{"type":"salamander","password":""},"password":"","tls":{"enabled":true}}',
  );
  expect(protocols.filter(({ list }) => list === "endpoints")).toEqual([{ type: "warp", list: "endpoints" }]);
  expect(isJsonObject(newEntry("warp", taken)) && newEntry("warp", taken).get("tag")).toBe("warp-out");
});
