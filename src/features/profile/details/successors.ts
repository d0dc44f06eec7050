import type { Rename } from "../config_editor/config_entries.ts";

/** What an entry is recognised by, if it has it; for some marks the old entry tells how the new one should look. */
export type Mark<Entry> = readonly [ofOld: (entry: Entry) => string | undefined, ofNew?: (entry: Entry) => string];

/** Finds what has become of each entry, by the surest mark first. Those that share a mark follow each other in order. */
export function successorsOf<Entry>(
  before: readonly Entry[],
  after: readonly Entry[],
  marks: readonly Mark<Entry>[],
  canBecome: (old: Entry, next: Entry) => boolean = () => true,
): ReadonlyMap<Entry, Entry> {
  const successors = new Map<Entry, Entry>();
  const left = new Set(after);
  for (const [ofOld, ofNew = ofOld] of marks) {
    const waiting = new Map<string | undefined, Entry[]>();
    for (const entry of left) {
      const mark = ofNew(entry);
      const alike = waiting.get(mark);
      if (alike) alike.push(entry);
      else waiting.set(mark, [entry]);
    }
    waiting.delete(undefined);
    for (const old of before) {
      const alike = successors.has(old) ? undefined : waiting.get(ofOld(old));
      const next = alike?.[0];
      if (!alike || !next || !canBecome(old, next)) continue;
      alike.shift();
      left.delete(next);
      successors.set(old, next);
    }
  }
  return successors;
}

/** The tag after all renames. None when another entry took it, which it can only do once this one is gone. */
export function lastTagOf(first: string, renames: readonly Rename[]): string | undefined {
  let tag = first;
  for (const { from, to } of renames) {
    if (tag === to) return undefined;
    if (tag === from) tag = to ?? tag; // a removal may have been undone
  }
  return tag;
}
