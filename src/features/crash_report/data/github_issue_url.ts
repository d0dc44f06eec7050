import { redact } from "../../../core/logger/redact.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { shorten } from "../../../core/utils/text/cut_text.ts";
import type { CrashExcerpt } from "./crash_records.ts";

interface Issue {
  readonly description: string;
  readonly crash?: CrashExcerpt | null;
  /** Of the operating system and of the app. */
  readonly os: string;
  readonly version: string;
}

/** The site answers longer links with an error page. */
const longestLink = 8000;

/** Opens the form for a new issue, filled in by the names of its fields. */
export function githubIssueUrl({ description, crash, os, version }: Issue): string {
  const told = redact(description.trim(), "typed");
  const headline = told.split("\n")[0] || crash?.title || "";
  const link = (length: number, logs?: string) => {
    const problem = told ? shorten(told, length) : crash && `Korvane crashed: ${crash.title}`;
    const fields = new URLSearchParams({
      template: "bug_report.yaml",
      title: `${crash ? "[Crash]" : "[Bug]"}: ${shorten(headline, 80)}`,
      platform: "Android",
      os,
      version,
      ...(problem && { problem }),
      ...(logs && { logs }),
      additional: "Diagnostics report:\n", // where the user drops the file
    });
    return `${webAddresses.newIssue}?${fields}`;
  };
  // The file holds it all; most alphabets take six or nine characters for one.
  const shorter = [link(1500, crash?.text), link(1500)].find(({ length }) => length <= longestLink);
  return shorter ?? link(700);
}
