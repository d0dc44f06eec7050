import { afterAll, expect, test, vi } from "vitest";
import { crashToOffer } from "./crash_to_offer.ts";

vi.useFakeTimers({ now: new Date("2025-01-02T12:00:00Z"), toFake: ["Date"] });
afterAll(() => vi.useRealTimers());

const crash = (crashedAt: string, name = crashedAt, isCrash = true) => ({ name, crashedAt, source: "exits", isCrash });
const yesterday = "2025-01-01T12:00:00Z";
const morning = "2025-01-02T08:00:00Z";
const noon = "2025-01-02T11:59:00Z";

test.each([
  { when: "there are several, the newest", reports: [crash(morning), crash(noon), crash("")], offered: noon },
  { when: "it is a day old", reports: [crash(yesterday)], offered: yesterday },
  { when: "it is older", reports: [crash("2025-01-01T11:59:59Z")] },
  { when: "it is none", reports: [crash(noon, "x", false)] },
  { when: "its time is unknown", reports: [crash("", "odd")], offered: "odd" },
  { when: "its time is unknown, but it was offered", reports: [crash("", "odd")], seen: { key: "odd" } },
  { when: "an earlier one was offered", reports: [crash(noon)], seen: { at: morning }, offered: noon },
  { when: "it or a later one was offered", reports: [crash(morning), crash(noon)], seen: { at: noon } },
  { when: "the last offer lies in the future", reports: [crash(noon)], seen: { at: "2026-01-01" }, offered: noon },
  { when: "another version ran then", reports: [crash(morning)], seen: { versionSince: Date.parse(noon) } },
  {
    when: "its name says nothing",
    reports: [crash(noon, "exits")],
    seen: { key: `exits@${morning}` },
    offered: "exits",
  },
])("is a crash offered when $when?", ({ reports, seen, offered }) => {
  expect(crashToOffer(reports, { key: "", at: "", versionSince: 0, ...seen })?.name).toBe(offered);
});
