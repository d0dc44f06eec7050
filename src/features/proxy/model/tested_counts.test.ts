/*
 * Checks the counts of tested proxies and of sleeping ones that were faster than those that run.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { OutboundInfoSchema, Status } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { fasterOutsideRegions, testedCounts } from "./tested_counts.ts";

const infos = (...items: MessageInitShape<typeof OutboundInfoSchema>[]) =>
  items.map((item) => create(OutboundInfoSchema, item));

it("tells which tests are done", () => {
  // The entry that is only READY counts as neither, having no delay yet. A delay of 65 000 is a
  // result but not a valid one, and so a failure.
  const items = infos(
    { urlTestDelay: 120 },
    { status: Status.READY },
    { urlTestDelay: 65_000 },
    { status: Status.FAILED },
    { isGroup: true, urlTestDelay: 90 },
  );
  expect(testedCounts(items)).toEqual({ failed: 2, answering: 1 });
});

it("finds out whether the chosen countries cost speed", () => {
  // The best running delay is 200, as the group's 10 is left out. Only the failed sleeper counts:
  // its last test is invalid, so its earlier 100 is taken. The others come out in Germany, are
  // just as fast or have no region.
  const items = infos(
    { tag: "🇩🇪", urlTestDelay: 200 },
    { tag: "🇩🇪 lowest", urlTestDelay: 10, isGroup: true },
    { tag: "🇫🇷 failed, but was fast", urlTestDelay: 65_535, sortDelay: 100, resting: true },
    { tag: "🇫🇷 comes out in Germany", sortDelay: 100, resting: true, ipinfo: { countryCode: "de" } },
    { tag: "🇫🇷 as fast", sortDelay: 200, resting: true },
    { tag: "nowhere", sortDelay: 100, resting: true },
  );
  expect(fasterOutsideRegions(items, ["de"])).toBe(1);
  expect(fasterOutsideRegions(items, [])).toBe(0);
  // Without the first entry no proxy runs, so there is nothing to compare with.
  expect(fasterOutsideRegions(items.slice(1), ["de"])).toBe(0);
});
