import { create } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { candidatesOf } from "./candidate.ts";
import {
  type CandidateSort,
  type FacetFilter,
  passing,
  search,
  sortCandidates,
  talliesOf,
} from "./candidate_filter.ts";

const proxies = [
  { tag: "🇩🇪 1", type: "vless", transport: "ws" },
  { tag: "🇩🇪 2", type: "vless", transport: "tcp" },
  { tag: "🇩🇪 3 § Backup", type: "tuic", transport: undefined },
  { tag: "🇫🇷 4", type: "tuic", transport: undefined },
  { tag: "5", type: "tuic", transport: undefined },
];
const infos = [
  { tag: "🇩🇪 1", urlTestDelay: 65_535, sortDelay: 40, downloadSpeed: 9n },
  { tag: "🇩🇪 2", sortDelay: 90 },
  { tag: "🇩🇪 3 § Backup", urlTestDelay: 70, uploadSpeed: 5n },
  { tag: "🇫🇷 4", urlTestDelay: 90 },
];
const running = new Map(infos.map((info) => [info.tag, create(OutboundInfoSchema, info)]));
const { candidates } = candidatesOf(proxies, running);
const numbers = (shown: readonly { readonly tag: string }[]) => shown.map(({ tag }) => /\d/.exec(tag)?.[0]).join("");

const filterBy = (values: Partial<Record<keyof FacetFilter, string[]>>): FacetFilter => ({
  region: new Set(values.region),
  protocol: new Set(values.protocol),
  transport: new Set(values.transport),
  status: new Set(values.status),
});

it.each([
  [{}, "12345"],
  [{ status: ["answering"] }, "234"],
  [{ status: ["answering", "paused"] }, "2345"],
  [{ protocol: ["TUIC"], region: ["DE", "*"] }, "35"],
  [{ transport: ["WS", "TCP"] }, "12"],
])("lets through by %j", (values, shown) => {
  expect(numbers(passing(candidates, filterBy(values)))).toBe(shown);
});

it("lets everything through that may answer while no core runs", () => {
  const { candidates } = candidatesOf(proxies, new Map());
  expect(numbers(passing(candidates, filterBy({ status: ["answering"] })))).toBe("12345");
});

it("counts what each other choice would show", () => {
  const { protocol, region, transport } = talliesOf(candidates, filterBy({ protocol: ["VLESS", "SSH"] }));
  expect({ protocol, region, transport }).toEqual({
    protocol: [
      ["TUIC", 3],
      ["VLESS", 2],
      ["SSH", 0],
    ],
    region: [["DE", 2]],
    transport: [
      ["TCP", 1],
      ["WS", 1],
    ],
  });
});

it("finds what stands behind the visible name, too", () => {
  expect(numbers(search(candidates, " BACK "))).toBe("3");
});

it.each<[CandidateSort, string]>([
  ["profile", "12345"],
  ["ping", "32415"],
  ["download", "13425"],
  ["upload", "31425"],
])("sorts by %s", (sort, expected) => {
  expect(numbers(sortCandidates(candidates, sort))).toBe(expected);
});

it("puts countries with few proxies together, four by four", () => {
  const tags = "🇦🇹🇧🇪🇨🇱🇩🇰🇪🇪".match(/../gu) ?? [];
  const few = [...tags, "🇪🇪", "🇩🇪", "🇩🇪", "🇩🇪"].map((tag) => ({ tag, type: "", transport: undefined }));
  const { candidates, regionGroups } = candidatesOf(few, new Map());
  expect([...regionGroups]).toEqual([
    ["+0", ["EE", "AT", "BE", "CL"]],
    ["+1", ["DK"]],
  ]);
  expect(candidates.map(({ region }) => region).join(" ")).toBe("+0 +0 +0 +1 +0 +0 DE DE DE");
});
