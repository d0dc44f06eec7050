import { Subject } from "rxjs";
import { expect, test } from "vitest";
import { LastStream } from "./last_stream.ts";

test("a stream's last value answers at once, else the next that passes", async () => {
  const source = new Subject<number>();
  const stream = new LastStream(source);
  source.next(1);
  source.next(2);
  await expect(stream.firstWhere((value) => value === 2)).resolves.toBe(2);
  const next = stream.firstWhere((value) => value > 2);
  const never = stream.firstWhere((value) => value > 3);
  source.next(3);
  source.complete();
  await expect(next).resolves.toBe(3);
  await expect(never).rejects.toThrow();
});
