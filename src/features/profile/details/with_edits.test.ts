import { expect, test } from "vitest";
import type { Rename } from "../config_editor/config_entries.ts";
import { editableConfig } from "./editable_config.ts";
import { withEdits } from "./with_edits.ts";

const proxy = (tag: string, more: object = {}) => ({ type: "vless", tag, server: `${tag}.example`, ...more });
const [a, b, c] = [proxy("a"), proxy("b"), proxy("c", { detour: "b" })];
const direct = { type: "direct", tag: "direct" };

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
const withoutB = { members: ["a"], chosen: undefined, way: "a" };
const through = (detour: string) => ({ ...c, detour });

interface Case {
  readonly what: string;
  readonly edited: readonly object[];
  readonly renames?: readonly Rename[];
  /** What an update has stored since the page was opened. */
  readonly updated?: Stored["proxies"];
  /** What differs from the original then; the proxies are the edited ones unless others are given. */
  readonly saved?: Partial<Stored>;
}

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
  const shown = editableConfig(JSON.stringify(config(original))).text;
  const stored = JSON.stringify(config({ ...original, proxies: updated }));
  const result = withEdits(stored, shown, JSON.stringify({ outbounds: edited, endpoints: [] }), renames);
  expect(JSON.parse(result)).toEqual(config({ ...original, proxies: edited as Stored["proxies"], ...saved }));
});
