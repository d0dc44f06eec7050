import { expect, test } from "vitest";
import { githubIssueUrl } from "./github_issue_url.ts";

const crash = { title: "panic: no route", text: "panic: no route\n\tgoroutine 71" };
const long = "y".repeat(1501);

test.each([
  [{ description: " " }, "[Bug]: ", null, null],
  [{ description: " It stops\nafter a while " }, "[Bug]: It stops", "It stops\nafter a while", null],
  [{ description: "", crash }, "[Crash]: panic: no route", "Korvane crashed: panic: no route", crash.text],
  [{ description: long, crash }, `[Crash]: ${long.slice(0, 80)}…`, `${long.slice(0, 1500)}…`, crash.text],
  [{ description: "https://me:word@a.example" }, "[Bug]: https://***@a.example", "https://***@a.example", null],
])("an issue is filled in with what is known: %o", (given, title, problem, logs) => {
  const { searchParams } = new URL(githubIssueUrl({ os: "14", version: "1.2.3 (45) general", ...given }));
  expect(Object.fromEntries(searchParams)).toEqual({
    template: "bug_report.yaml",
    title,
    platform: "Android",
    os: "14",
    version: "1.2.3 (45) general",
    ...(problem && { problem }),
    ...(logs && { logs }),
    additional: "Diagnostics report:\n",
  });
});

test("a link never gets too long for the site", () => {
  const told = {
    description: "断".repeat(2000),
    crash: { ...crash, text: "\t(".repeat(1500) },
    os: "14",
    version: "1",
  };
  const link = githubIssueUrl(told);
  expect(link.length).toBeLessThanOrEqual(8000);
  expect(new URL(link).searchParams.get("problem")).toMatch(/^断{700}…$/);
});
