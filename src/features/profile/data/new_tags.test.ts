import { expect, test } from "vitest";
import type { Rename } from "../config_editor/config_entries.ts";
import { findNewTags, withNewTags } from "./new_tags.ts";

/** "Home@a#1" has the tag Home, the server a and the password 1. */
function contentOf(proxies: string) {
  const outbounds = proxies.split(", ").map((proxy) => {
    const [, tag, server, password] = /^(.*)@(\w+)#?(.*)$/.exec(proxy) ?? [];
    return { type: "trojan", tag, server, server_port: 443, password };
  });
  return new TextEncoder().encode(JSON.stringify({ outbounds }));
}

interface Case {
  readonly what: string;
  readonly before: string;
  readonly after: string;
  readonly picked: string;
  readonly followed: string;
  readonly renames?: readonly Rename[];
}

test.each<Case>([
  {
    what: "names count down",
    before: "NL 30 GB § 1@a, DE 30 GB § 2@b, 30 GB left § 3@x, 5 days left § 4@x",
    after: "NL 29 GB § 1@a, DE 29 GB § 2@b, 29 GB left § 3@x, 4 days left § 4@x",
    picked: "DE 30 GB § 2, 5 days left § 4",
    followed: "DE 29 GB § 2, 4 days left § 4",
  },
  {
    what: "others of the same name come before it",
    before: "DE § 1@a, DE § 2@b",
    after: "DE § 1@c, DE § 2@a, DE § 3@b",
    picked: "DE § 2",
    followed: "DE § 3",
  },
  {
    what: "passwords and numbers change",
    before: "DE 1 § 1@a#1, DE 2 § 2@b#1",
    after: "DE 2 § 1@b#2, DE 3 § 2@a#2",
    picked: "DE 1 § 1, DE 2 § 2",
    followed: "DE 3 § 2, DE 2 § 1",
  },
  {
    what: "servers move",
    before: "DE § 1@a, NL § 2@b",
    after: "NL § 1@c, DE § 2@d",
    picked: "NL § 2",
    followed: "NL § 1",
  },
  {
    what: "the core adds to their tags",
    before: "a 30 GB@a, b@b",
    after: "a 29 GB@a, b@b",
    picked: "a 30 GB § 1, b § 2",
    followed: "a 29 GB § 1, b § 2",
  },
  { what: "one is gone for now", before: "a@a, b@b", after: "d@a, c@c", picked: "a, b", followed: "d, b" },
  {
    what: "the user swaps names, and gives one another server",
    before: "a@a, b@b",
    after: "b@c, a@b",
    picked: "a",
    followed: "b",
    renames: [
      { from: "a", to: "t" },
      { from: "b", to: "a" },
      { from: "t", to: "b" },
    ],
  },
  {
    what: "the user copies one and changes it",
    before: "a@a",
    after: "a@b, c@a",
    picked: "a",
    followed: "a",
    renames: [],
  },
])("picked proxies are followed when $what", ({ before, after, picked, followed, renames }) => {
  const newTags = findNewTags({ before: contentOf(before), after: contentOf(after), renames });
  const choices = newTags && withNewTags({ keepTags: picked.split(", ") }, newTags);
  expect(choices?.keepTags?.join(", ")).toBe(followed);
});

test("nobody can tell what a protected content holds", () => {
  expect(findNewTags({ before: contentOf("a@a"), after: new TextEncoder().encode("kenc://x") })).toBeNull();
});
