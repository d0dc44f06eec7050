/*
 * Checks the sort orders of outbounds and the choice of the fastest proxies on one shared list,
 * whose members differ in what was measured, cached or failed.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { fastestProxies, type ProxiesSort, sortOutbounds } from "./outbound_order.ts";

/**
 * The group comes first in every order but the unsorted one. A cached upload of 9 ranks behind a
 * fresh 3, and a failed -1 comes last.
 */
const outbounds = (
  [
    { tag: "a", urlTestDelay: 65_000, sortDelay: 300, uploadSpeed: 9n, uploadSpeedCached: true, lastUse: 5n },
    { tag: "b", urlTestDelay: 90, sortDelay: 90, downloadSpeed: 8n, upload: 2n ** 60n },
    { tag: "c", sortDelay: 40, uploadSpeed: 3n, lastUse: 2n ** 50n },
    { tag: "d", urlTestDelay: 80, uploadSpeed: -1n, upload: 7n },
    { tag: "G", isGroup: true },
  ] satisfies MessageInitShape<typeof OutboundInfoSchema>[]
).map((outbound) => create(OutboundInfoSchema, outbound));

it.each<[ProxiesSort, string]>([
  ["unsorted", "abcdG"],
  ["name", "Gabcd"],
  ["delay", "Gcbad"],
  ["usage", "Gbdac"],
  ["upload", "Gcabd"],
  ["download", "Gbcad"],
  ["lastUse", "Gcabd"],
])("sorts by %s", (sort, expected) => {
  // Tags are single letters, so spreading the string gives the expected list.
  expect(sortOutbounds(outbounds, sort).map(({ tag }) => tag)).toEqual([...expected]);
});

// "c" has just its earlier 40, then come 80 and 90. "a" is left out despite its earlier 300,
// because its latest test failed; so asking for 9 yields three.
it("finds the fastest, with delays from earlier where none was measured since", () => {
  expect(fastestProxies(outbounds, 2)).toEqual(["c", "d"]);
  expect(fastestProxies(outbounds, 9)).toEqual(["c", "d", "b"]);
});
