import { act, renderHook } from "@testing-library/react";
import { firstValueFrom, Subject } from "rxjs";
import { expect, test } from "vitest";
import { useMutation } from "./use_mutation.ts";

test("an action runs once at a time and reports to the latest callbacks, also when its view is gone", async () => {
  const calls: string[] = [];
  const view = renderHook(
    ({ name }: { name: string }) =>
      useMutation({
        onSuccess: () => calls.push(`${name}: success`),
        onFailure: (error) => calls.push(`${name}: ${error}`),
      }),
    { initialProps: { name: "first" } },
  );
  const { start } = view.result.current;
  const first = new Subject<void>();
  act(() => {
    start(() => firstValueFrom(first));
    start(() => Promise.reject("started twice"));
  });
  expect(view.result.current.state.kind).toBe("inProgress");

  view.rerender({ name: "second" });
  await act(async () => first.next());
  expect(view.result.current.state.kind).toBe("succeeded");

  await act(async () => start(() => Promise.reject("no route")));
  expect(view.result.current.state).toEqual({ kind: "failed", error: "no route" });

  const last = new Subject<void>();
  act(() => void start(() => firstValueFrom(last)));
  view.unmount();
  await act(async () => last.error("too late"));
  expect(calls).toEqual(["second: success", "second: no route", "second: too late"]);
});
