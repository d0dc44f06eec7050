import { concat, lastValueFrom, of, throwError, toArray } from "rxjs";
import { expect, test } from "vitest";
import { exceptionHandler, handleExceptions } from "./exception_handler.ts";
import { success } from "./result.ts";

test("what is thrown becomes a failure", async () => {
  await expect(exceptionHandler(async () => success(1), String)).resolves.toEqual({ ok: true, value: 1 });
  const broken = exceptionHandler(() => {
    throw "no route";
  }, String);
  await expect(broken).resolves.toEqual({ ok: false, failure: "no route" });
});

test("a stream's error is its last failure", async () => {
  const stream = concat(
    of(1, 2),
    throwError(() => "gone"),
  );
  await expect(lastValueFrom(handleExceptions(stream, String).pipe(toArray()))).resolves.toEqual([
    { ok: true, value: 1 },
    { ok: true, value: 2 },
    { ok: false, failure: "gone" },
  ]);
});
