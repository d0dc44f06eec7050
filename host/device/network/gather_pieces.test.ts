import { Subject } from "rxjs";
import { expect, onTestFinished, test, vi } from "vitest";
import type { HttpEvent } from "../../../src/core/platform/network.ts";
import { gatherPieces } from "./gather_pieces.ts";

type Answer = Subject<HttpEvent>;

test.for<[string, (answer: Answer) => void, unknown[]]>([
  ["after a moment", () => vi.advanceTimersByTime(20), []],
  ["before the end", (answer) => answer.next({ kind: "end", trailers: [] }), ["end"]],
  ["before an error", (answer) => answer.error("cut"), ["cut"]],
])("the first piece goes at once, and those that follow it go as one %s", ([, happen, last]) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const answer: Answer = new Subject();
  const sent: unknown[] = [];
  gatherPieces(answer).subscribe({
    next: (event) => sent.push(event.kind === "data" ? [...event.bytes] : event.kind),
    error: (error) => sent.push(error),
  });
  for (const byte of [1, 2, 3]) answer.next({ kind: "data", bytes: Uint8Array.of(byte) });
  expect(sent).toEqual([[1]]);
  happen(answer);
  expect(sent).toEqual([[1], [2, 3], ...last]);
});
