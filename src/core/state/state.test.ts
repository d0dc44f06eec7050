import { EMPTY, NEVER, of, Subject } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { stub } from "../../../testing/stub.ts";
import { asyncData } from "./async_value.ts";
import { ProviderContainer } from "./container.ts";
import { AsyncNotifier, Notifier } from "./notifier.ts";
import { asyncNotifierProvider, asyncProvider, family, notifierProvider, provider } from "./provider.ts";

class Cell<T> extends Notifier<T> {
  readonly first: T;
  constructor(first: T) {
    super();
    this.first = first;
  }
  build() {
    return this.first;
  }
  set(value: T) {
    this.state = value;
  }
}
const cell = <T>(first: T, disposeDelay?: number) => notifierProvider(() => new Cell(first), { disposeDelay });

let container: ProviderContainer;
const uncaught = vi.fn();
beforeEach(() => {
  vi.useFakeTimers();
  uncaught.mockClear();
  container = new ProviderContainer({ onUncaughtError: uncaught });
});
afterEach(() => {
  container.dispose();
  vi.useRealTimers();
});
const set = <T>(of: ReturnType<typeof cell<T>>, value: T) => container.read(of.notifier).set(value);

test("a change that arrives on two ways builds once, and nobody sees half of it", () => {
  const source = cell(1);
  const double = provider((ref) => ref.watch(source) * 2);
  const triple = provider((ref) => ref.watch(source) * 3);
  const sums: number[][] = [];
  const sum = provider((ref) => {
    sums.push([ref.watch(double), ref.watch(triple)]);
    return ref.watch(double) + ref.watch(triple);
  });
  const heard: unknown[] = [];
  container.listen(source, (_, next) => heard.push([next, container.read(sum)]));
  container.listen(sum, (previous, next) => heard.push([previous, next]));
  set(source, 2);
  expect(sums).toEqual([
    [2, 3],
    [4, 6],
  ]);
  expect(heard).toEqual([
    [2, 10],
    [5, 10],
  ]);
});

test("only what differs by value is published, and only to those who watch that part", () => {
  const user = cell({ name: "Mina", tags: ["a"] });
  const builds = vi.fn();
  const name = provider((ref) => {
    builds();
    return ref.watch(user, ({ name }) => name);
  });
  const heard = vi.fn();
  container.listen(user, heard);
  container.listen(name, () => {});
  set(user, { name: "Mina", tags: ["a"] });
  expect(heard).not.toHaveBeenCalled();
  set(user, { name: "Mina", tags: ["b"] });
  expect([heard.mock.calls.length, builds.mock.calls.length]).toEqual([1, 1]);
});

test("states set while others are told arrive in order, and a listener that throws stops nobody", () => {
  const source = cell(0);
  const heard: unknown[] = [];
  container.listen(source, () => {
    throw new Error("listener");
  });
  container.listen(source, (_, next) => next === 1 && set(source, 2));
  container.listen(source, (previous, next) => heard.push([previous, next]));
  set(source, 1);
  expect(heard).toEqual([
    [0, 1],
    [1, 2],
  ]);
  expect(uncaught).toHaveBeenCalledTimes(2);
});

test("nobody hears of what a build changes before it is done", () => {
  const source = cell(0);
  const setting = provider((ref) => {
    ref.read(source.notifier).set(1);
    return `built on ${ref.read(source)}`;
  });
  const heard: unknown[] = [];
  container.listen(source, (_, next) => heard.push([next, container.read(setting)]));
  container.read(setting);
  expect([heard, uncaught.mock.calls]).toEqual([[[1, "built on 1"]], []]);
});

test("values that can't be compared count as different, and all goes on", () => {
  const source = cell<unknown>(null);
  const heard = vi.fn();
  container.listen(source, heard);
  const nest = (depth: number) => {
    let value: unknown = 0;
    for (let i = 0; i < depth; i++) value = [value];
    return value;
  };
  for (const value of [nest(50_000), nest(50_000), 1]) set(source, value);
  expect(heard).toHaveBeenCalledTimes(3);
});

test("a provider in error throws for its watchers, and they recover with it", () => {
  const source = cell(0);
  const inverse = provider((ref) => {
    const value = ref.watch(source);
    if (value === 0) throw new Error("by zero");
    return 1 / value;
  });
  const text = provider((ref) => ref.watch(inverse, String));
  expect(() => container.read(text)).toThrow("by zero");
  set(source, 4);
  expect(container.read(text)).toBe("0.25");
  set(source, 0);
  expect(() => container.read(text)).toThrow("by zero");
});

test("asynchronous state keeps the previous value, by its table", async () => {
  const source = cell("a");
  let stream = new Subject<string>();
  const state = asyncProvider((ref) => {
    ref.watch(source);
    stream = new Subject();
    return stream;
  });
  container.listen(state, () => {});
  const now = () => container.read(state);
  expect(now()).toEqual({ kind: "loading", busy: true });
  stream.next("one");
  expect(now()).toEqual({ kind: "data", busy: false, value: "one" });
  const first = stream;
  container.invalidate(state);
  expect([first.observed, stream.observed]).toEqual([false, true]);
  expect(now()).toEqual({ kind: "data", busy: true, value: "one" });
  stream.next("two");
  const before = stream;
  set(source, "b");
  expect(now()).toEqual({ kind: "loading", busy: true, value: "two" });
  before.next("late");
  expect([now().value, before.observed]).toEqual(["two", false]);
  const error = new Error("cut");
  stream.error(error);
  expect(now()).toEqual({ kind: "error", busy: false, value: "two", error });
});

test("a future gives the next value, and only another value builds who watches it", async () => {
  const source = cell(1);
  const slow = asyncProvider(
    async (ref) => {
      const value = ref.watch(source);
      await vi.advanceTimersByTimeAsync(0);
      return value % 2;
    },
    { disposeDelay: 0 },
  );
  const builds = vi.fn();
  const text = asyncProvider(async (ref) => {
    builds();
    return `got ${await ref.watch(slow.future)}`;
  });
  container.listen(text, () => {});
  const first = container.read(text.future);
  set(source, 2); // the first answer no longer counts
  expect(await first).toBe("got 0");
  set(source, 3);
  await expect.poll(() => container.read(text).value).toBe("got 1");
  expect(builds).toHaveBeenCalledTimes(2);
  const failing = asyncProvider(() => Promise.reject(new Error("no")));
  await expect(container.read(failing.future)).rejects.toThrow("no");
});

test("a future ends with the stream, but not while another one takes its place", async () => {
  const streams = cell<"silent" | "one" | "empty">("silent");
  const state = asyncProvider((ref) => ({ silent: NEVER, one: of(1), empty: EMPTY })[ref.watch(streams)]);
  const first = container.read(state.future);
  set(streams, "one");
  await expect(first).resolves.toBe(1);
  set(streams, "empty");
  await expect(container.read(state.future)).rejects.toThrow("the stream ended without a value");
});

test("a value made of what has changed is no answer, even where somebody asked to look again", async () => {
  const source = cell("old");
  const state = asyncProvider(async (ref) => ref.watch(source));
  container.read(state);
  await vi.advanceTimersByTimeAsync(0);
  container.invalidate(state);
  set(source, "new");
  await expect(container.read(state.future)).resolves.toBe("new");
});

test("who nobody watches is dropped at once, after its delay, or never", async () => {
  const gone: string[] = [];
  const make = (name: string, disposeDelay?: number) =>
    provider(
      (ref) => {
        ref.onDispose(() => gone.push(name));
        return {};
      },
      { disposeDelay },
    );
  const [atOnce, later, never] = [make("at once", 0), make("later", 10_000), make("never")];
  const reader = provider((ref) => [ref.watch(atOnce)], { disposeDelay: 0 });
  const leave = [
    container.listen(reader, () => {}),
    container.listen(later.notifier, () => {}),
    container.listen(never, () => {}),
  ];
  const before = container.read(later);
  for (const end of leave) end();
  await vi.advanceTimersByTimeAsync(9_000);
  expect(gone).toEqual(["at once"]);
  const end = container.listen(later, () => {});
  await vi.advanceTimersByTimeAsync(9_000);
  expect(container.read(later)).toBe(before);
  end();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(gone).toEqual(["at once", "later"]);
  expect(container.read(later)).not.toBe(before);

  // Drawn, read by others, and only then listened to.
  const drawn = container.read(atOnce, 1000);
  container.read(atOnce);
  await vi.advanceTimersByTimeAsync(900);
  expect(container.read(atOnce)).toBe(drawn);
});

test("a stream is followed while somebody listens or awaits, and no longer", async () => {
  const stream = new Subject<string>();
  const state = asyncProvider(() => stream, { disposeDelay: 0 });
  const settle = () => vi.advanceTimersByTimeAsync(0);
  container.listen(state, () => {})();
  await settle();
  expect(stream.observed).toBe(false);
  const awaited = container.read(state.future);
  await settle();
  expect(stream.observed).toBe(true);
  stream.next("here");
  expect(await awaited).toBe("here");
  await settle();
  expect(stream.observed).toBe(false);

  const last = vi.fn();
  container.read(state.future).then(last, last);
  container.dispose();
  await settle();
  expect(last).not.toHaveBeenCalled(); // whoever still waited ends with the container
  expect(stream.observed).toBe(false);
});

test("a notifier outlives its builds, and after its end nothing arrives", async () => {
  const source = cell("a");
  class Answer extends AsyncNotifier<string> {
    calls = 0;
    build() {
      this.calls++;
      return of(this.ref.watch(source));
    }
    async answer(value: string) {
      await vi.advanceTimersByTimeAsync(100);
      this.state = asyncData(value);
    }
  }
  const answer = asyncNotifierProvider(() => new Answer(), { disposeDelay: 0 });
  const heard: unknown[] = [];
  const end = container.listen(answer, (_, next) => heard.push(next.value));
  const notifier = container.read(answer.notifier);
  set(source, "b");
  expect(container.read(answer.notifier)).toBe(notifier);
  expect([notifier.calls, notifier.state.value]).toEqual([2, "b"]);
  const late = notifier.answer("late");
  end();
  await late;
  expect(heard).toEqual(["b"]);
  expect(container.read(answer).value).toBe("b");
});

test("family members go by the value of their key, and tests replace single providers", () => {
  const member = family(({ id }: { id: string }) => provider(() => `real ${id}`));
  const replaced = new ProviderContainer({
    overrides: [stub(member({ id: "a" }), () => "fake")],
  });
  expect(member({ id: "a" })).toBe(member({ id: "a" }));
  expect([replaced.read(member({ id: "a" })), replaced.read(member({ id: "b" }))]).toEqual(["fake", "real b"]);
});
