/*
 * Checks the JSON file and the caption made from one contribution whose data has duplicates, an
 * unsorted list and useless names.
 */
import { expect, it } from "vitest";
import { AppListContribution } from "./app_list_contribution.ts";

it("tells each change once, and names only what has a name", () => {
  // Of the names, just that of org.a may remain: org.b has a blank one, org.c repeats its package
  // name, and org.x is in neither list.
  const contribution: AppListContribution = {
    region: "ir",
    mode: "include",
    addedPkgs: ["org.b", "org.a", "org.b"],
    removedPkgs: ["org.c", "org.d"],
    names: new Map([
      ["org.a", " Apple "],
      ["org.b", " "],
      ["org.c", "org.c"],
      ["org.x", "Other"],
    ]),
    app: { version: "1.2.3", build: "45" },
    os: { name: "tv", version: "14" },
    createdAt: new Date("2026-01-02T03:04:05+01:00"),
  };
  expect(JSON.parse(AppListContribution.encode(contribution))).toEqual({
    kind: "korvane-app-list",
    version: 1,
    region: "ir",
    mode: "include",
    addedPkgs: ["org.a", "org.b"],
    removedPkgs: ["org.c", "org.d"],
    names: { "org.a": "Apple" },
    app: { version: "1.2.3", build: "45" },
    os: { name: "tv", version: "14" },
    createdAt: "2026-01-02T02:04:05.000Z",
  });
  // org.b is there twice but counts once, and an empty list of removals leaves no "0 removed"
  // behind.
  expect(AppListContribution.caption({ ...contribution, removedPkgs: [] })).toBe(
    "#apps App list for auto selection: ir · include\n2 added\nKorvane 1.2.3 (45) · tv 14",
  );
});
