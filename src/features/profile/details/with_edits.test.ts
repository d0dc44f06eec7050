/*
 * Checks how `withEdits` carries an edit of the shown proxies over to the whole stored
 * configuration, with the groups, rules and detours that the user doesn't see. The first table
 * builds the stored and the expected configurations with `config`, so a case lists only what
 * differs, and it can store an update between showing and saving. The later tests go through
 * `save`, which shows and edits the same stored text. They cover pasted configurations, a removal
 * after a paste, and edits that must be refused.
 */
import { expect, test } from "vitest";
import type { Rename } from "../config_editor/config_entries.ts";
import { editableConfig } from "./editable_config.ts";
import { withEdits } from "./with_edits.ts";

/**
 * The server follows from the tag, so `proxy("x")` is another server than `b`, while `{ ...b, tag:
 * "x" }` is the same one renamed.
 */
const proxy = (tag: string, more: object = {}) => ({ type: "vless", tag, server: `${tag}.example`, ...more });
const [a, b, c] = [proxy("a"), proxy("b"), proxy("c", { detour: "b" })];
const direct = { type: "direct", tag: "direct" };

/**
 * The places that vary between cases. `config` also writes a fixed `b` as a DNS server's tag, an
 * inbound's detour and a domain; those must stay when the proxy `b` is renamed.
 */
interface Stored {
  /** A hidden entry stands behind the first one. */
  readonly proxies: readonly [object, ...object[]];
  readonly members: readonly string[];
  /** The default of the group. */
  readonly chosen?: string | undefined;
  /** What rules and hidden detours name. */
  readonly way: string;
}

/** DNS servers and inbounds have tags of their own, and one of each is called like a proxy. */
const config = ({ proxies: [first, ...rest], members, chosen, way }: Stored) => ({
  dns: { servers: [{ tag: "b", detour: way }], rules: [{ outbound: [way], server: "b" }], final: "b" },
  inbounds: [{ tag: "in", detour: "b" }],
  outbounds: [{ type: "selector", tag: "all", outbounds: members, default: chosen }, first, direct, ...rest],
  endpoints: [],
  route: { rules: [{ domain: "b", outbound: way }], rule_set: [{ download_detour: way }], final: way },
});

const original: Stored = { proxies: [a, b, c], members: ["a", "b"], chosen: "b", way: "b" };
const x = { ...b, tag: "x" };
const followsX = { members: ["a", "x"], chosen: "x", way: "x" };
/**
 * `b` leaves the group, the default goes, and what went through `b` now goes through `a`.
 * `JSON.stringify` drops the undefined default, and `toEqual` takes a missing key for an undefined
 * one.
 */
const withoutB = { members: ["a"], chosen: undefined, way: "a" };
const through = (detour: string) => ({ ...c, detour });

interface Case {
  readonly what: string;
  readonly edited: readonly object[];
  /**
   * Applied in order, so a swap goes by a third name: with `a` to `t`, `b` to `a` and `t` to `b`,
   * the members `a`, `b` become `b`, `a`.
   */
  readonly renames?: readonly Rename[];
  /** What an update has stored since the page was opened. */
  readonly updated?: Stored["proxies"];
  /** What differs from the original then; the proxies are the edited ones unless others are given. */
  readonly saved?: Partial<Stored>;
}

// `bypass` gets a number although no stored entry here has that tag, because an entry called so
// would be hidden. Where `a` takes the name of the deleted `b`, the default goes, as it meant the
// old `b`, while rules still say `b`, now the first proxy left. In the case of the lost hop, `c`
// keeps its detour to the missing `b`, while rules and the group move on to `a`.
test.each<Case>([
  { what: "an edit changes nothing else", edited: [a, proxy("b", { uuid: "1" }), c] },
  { what: "moved and added proxies leave hidden entries in their places", edited: [c, a, b, proxy("d")] },
  {
    what: "a rename in JSON follows everywhere",
    edited: [x, a, c],
    saved: { ...followsX, proxies: [x, a, through("x")] },
  },
  { what: "so does one with other changes", edited: [a, { ...x, uuid: "1" }, through("x")], saved: followsX },
  {
    what: "a reported rename follows though the server is another too",
    edited: [a, proxy("x"), through("x")],
    renames: [
      { from: "b", to: "t" },
      { from: "t", to: "x" },
    ],
    saved: followsX,
  },
  {
    what: "two proxies swap their names",
    edited: [{ ...a, tag: "b" }, { ...b, tag: "a" }, through("a")],
    renames: [
      { from: "a", to: "t" },
      { from: "b", to: "a" },
      { from: "t", to: "b" },
    ],
    saved: { members: ["b", "a"], chosen: "a", way: "a" },
  },
  {
    what: "the name of a hidden entry replaces nothing",
    edited: [a, { ...b, tag: "all" }, through("all")],
    renames: [{ from: "b", to: "all" }],
    saved: {
      proxies: [a, { ...b, tag: "all (2)" }, through("all (2)")],
      members: ["a", "all (2)"],
      chosen: "all (2)",
      way: "all (2)",
    },
  },
  {
    what: "a proxy doesn't vanish under a name that is hidden",
    edited: [a, { ...b, tag: "bypass" }],
    saved: {
      proxies: [a, { ...b, tag: "bypass (2)" }],
      members: ["a", "bypass (2)"],
      chosen: "bypass (2)",
      way: "bypass (2)",
    },
  },
  {
    what: "a typed group takes the place of the hidden one",
    edited: [a, b, c, { type: "selector", tag: "all", outbounds: ["c"] }],
    saved: { proxies: [a, b, c], members: ["c"], chosen: undefined },
  },
  {
    what: "what used a proxy doesn't follow it to the direct outbound",
    edited: [a, direct],
    renames: [{ from: "b", to: "direct" }],
    saved: { ...withoutB, proxies: [a] },
  },
  { what: "what used a deleted proxy uses the first one left", edited: [a], saved: withoutB },
  { what: "a proxy doesn't lose its hop unnoticed", edited: [a, c], saved: withoutB },
  { what: "a new proxy isn't taken for the deleted one", edited: [a, proxy("d")], saved: withoutB },
  {
    what: "a proxy takes the name of a deleted one",
    edited: [{ ...a, tag: "b" }],
    renames: [{ from: "a", to: "b" }],
    saved: { members: ["b"], chosen: undefined },
  },
  {
    what: "a group that is left empty gets all proxies",
    edited: [proxy("d"), proxy("e")],
    saved: { members: ["d", "e"], chosen: undefined, way: "d" },
  },
  {
    what: "what an update brought stays, and follows a rename",
    updated: [proxy("a", { uuid: "new" }), b, { ...c, uuid: "new" }, proxy("d", { detour: "b" })],
    edited: [a, x, through("x")],
    saved: {
      ...followsX,
      proxies: [proxy("a", { uuid: "new" }), x, { ...through("x"), uuid: "new" }, proxy("d", { detour: "x" })],
    },
  },
])("$what", ({ edited, renames, updated = original.proxies, saved }) => {
  // Taken from the original even where an update is stored, so a case with `updated` edits a text
  // that is out of date.
  const shown = editableConfig(JSON.stringify(config(original))).text;
  const stored = JSON.stringify(config({ ...original, proxies: updated }));
  const result = withEdits(stored, shown, JSON.stringify({ outbounds: edited, endpoints: [] }), renames);
  // `saved` comes last and may replace the edited proxies, for cases where tags or detours end up
  // other than typed.
  expect(JSON.parse(result)).toEqual(config({ ...original, proxies: edited as Stored["proxies"], ...saved }));
});

const save = (stored: string, typed: object, renames?: readonly Rename[]) =>
  withEdits(stored, editableConfig(stored).text, JSON.stringify(typed), renames);

const group = (...outbounds: string[]) => ({ type: "selector", tag: "all", outbounds });
const list = (...outbounds: object[]) => ({ outbounds, endpoints: [] });
const final = (tag: string) => ({ route: { final: tag } });
/**
 * Direct, but with a trick that makes it count as a server: beside `direct` alone it is accepted,
 * while plain direct outbounds alone are refused.
 */
const fragment = { type: "direct", tag: "trick", tls_fragment: { enabled: true } };
/**
 * Shown to the user under this tag, unlike the one tagged `direct`.
 */
const shownDirect = { ...direct, tag: "d" };
const wrappedDirect = { type: "xray", tag: "direct-fragment", xray_outbound_raw: { protocol: "freedom" } };
const shownWrapped = { ...wrappedDirect, tag: "w" };
const hidden = [
  { type: "urltest", tag: "auto", outbounds: ["a"] },
  { type: "block", tag: "block" },
  { type: "dns", tag: "dns-out" },
  { type: "dns" },
  { type: "socks", tag: "bypass", server: "127.0.0.1" },
  direct,
];
const wireguard = (tag: string) => ({ type: "wireguard", tag });

// Without a fourth element the result must equal the typed configuration. `final` is added where a
// removal would make a direct outbound the default: without `a`, the list `a`, `d`, `b` starts
// with `d`, so `b` is named. Where `direct` is typed first on purpose, nothing is added. A group
// that loses its leading `b` gets a proxy at its head again: `b`, `direct` becomes `a`, `direct`.
test.each<[string, stored: object, typed: object, saved?: object]>([
  [
    "with every hidden kind",
    { ...list(group("a"), a, ...hidden), ...final("all") },
    { ...list(group("a", "b"), proxy("a", { server: "new.example" }), b, ...hidden), ...final("auto") },
  ],
  ["in another order", list(direct, a, group("a")), list(group("a"), a, direct)],
  ["with new hidden entries", list(a), list(group("a"), a, direct, wrappedDirect)],
  [
    "with other types",
    list(group("a"), a, b),
    list({ ...group("a"), type: "urltest" }, a, { type: "block", tag: "b" }),
  ],
  ["that names a proxy which it lacks", list(group("a", "b"), a, b), list(group("a", "b"), a)],
  ["that goes direct by default", list(a, direct), list(direct, a)],
  ["without servers", list(a, direct), list(fragment, direct)],
  ["with a wrapped trick alone", list(a), list({ ...shownWrapped, xray_fragment: { packets: "tlshello" } })],
  ["with a direct outbound that was shown", list(a, shownDirect), list(a, { ...direct, tag: "e" })],
  [
    "whose first entry is now a direct one",
    list(a, shownDirect, b),
    list(shownDirect, b),
    { ...list(shownDirect, b), ...final("b") },
  ],
  [
    "with proxies under hidden names",
    list(group("a"), a, direct),
    { outbounds: [a, proxy("all")], endpoints: [wireguard("direct")], ...final("direct") },
    {
      outbounds: [group("a"), a, { ...proxy("all"), tag: "all (2)" }, direct],
      endpoints: [wireguard("direct (2)")],
      ...final("direct (2)"),
    },
  ],
  [
    "without a group's choice",
    list(group("b", "direct", "a"), a, b, direct),
    list(a),
    list(group("a", "direct"), a, direct),
  ],
  [
    "without a group's only proxy",
    list(group("b", "direct"), a, b, direct),
    list(a),
    list(group("a", "direct"), a, direct),
  ],
  [
    "whose rules would leave the direct outbound as the default",
    { ...list(direct, a), ...final("a") },
    { ...list(a), route: { rules: [] } },
    { ...list(direct, a), route: { rules: [], final: "a" } },
  ],
  [
    "of endpoints alone",
    list(a, direct),
    { endpoints: [wireguard("w")] },
    { outbounds: [direct], endpoints: [wireguard("w")], ...final("w") },
  ],
])("a configuration %s is pasted, and the second time nothing changes", (_, stored, typed, saved = typed) => {
  const once = save(JSON.stringify(stored), typed);
  expect(JSON.parse(once)).toEqual(saved);
  // Compared as text, not parsed, so even the order of keys must stay the same.
  expect(save(once, typed)).toBe(once);
});

// The typed group still names `a`, so only the reported removal, with `to: null`, tells that it
// must go. Without such a report a typed group keeps a member that the list lacks, as one of the
// pastes above shows.
test("a pasted group and its rules lose the proxy that is then removed from the list", () => {
  const typed = { ...list(group("a", "b"), b), ...final("a") };
  const saved = save(JSON.stringify(list(a, b)), typed, [{ from: "a", to: null }]);
  expect(JSON.parse(saved)).toEqual({ ...list(group("b"), b), ...final("b") });
});

// The reason names the entry by the tag that was typed, and `toThrow` looks for it anywhere in the
// message. `alsoStored` adds entries to the end of the stored list before it is shown.
test.each<[string, typed: object, reason: string, alsoStored?: object[]]>([
  ["a proxy is made direct", list(a, { ...b, type: "direct" }), '"b" is direct'],
  ["the direct outbound gets another name", list(a, { ...direct, tag: "d" }), '"d" is direct'],
  ["it gets the name of a group", list(a, { ...direct, tag: "all" }), '"all" is direct'],
  ["one that was shown does", list(a, { ...direct, tag: "all" }), '"all" is direct', [shownDirect]],
  ["it is made an endpoint", { outbounds: [a], endpoints: [direct] }, '"direct" is direct'],
  ["nothing else is left", list(), "no server"],
  ["only shown direct ones are left", list(shownDirect, shownWrapped), "no server", [shownDirect, shownWrapped]],
])("the edit is refused when %s", (_, typed, reason, more = []) => {
  expect(() => save(JSON.stringify(list(group("a", "b", "direct"), a, b, direct, ...more)), typed)).toThrow(reason);
});
