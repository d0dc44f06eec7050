/*
 * Compares the provider graph with a plain model over 300 random runs. Each run builds three cells
 * and six providers derived from them, then changes, listens, unsubscribes and invalidates at
 * random. After each step, and inside each listener call, all states must equal what the model
 * computes from `values`.
 */
import { expect, test } from "vitest";
import { ProviderContainer } from "./container.ts";
import { Notifier } from "./notifier.ts";
import { notifierProvider, type Provider, provider } from "./provider.ts";

class Cell extends Notifier<number> {
  build() {
    return 0;
  }
  set(value: number) {
    this.state = value;
  }
}

/** The same numbers below 1 for the same seed. */
function randomFrom(seed: number) {
  let state = seed;
  return () => {
    // `Math.imul` and the shifts work on 32 bits, so the sequence repeats exactly for a seed, and
    // a failure can be replayed from the seed in its message.
    state = Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x6d2b79f5;
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32;
  };
}

test("any state is always what its build gives, whoever asks when", () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = randomFrom(seed);
    const below = (n: number) => Math.floor(random() * n);
    const pick = <T>(list: readonly T[]) => list[below(list.length)] as T;
    const errors: unknown[] = [];
    const container = new ProviderContainer({ onUncaughtError: (error) => errors.push(error) });
    const cells = [0, 1, 2].map(() => notifierProvider(() => new Cell()));
    const values = cells.map(() => 0);
    /** Each provider with what it has to give; the later ones watch some of the earlier ones, or a part of them. */
    const all: { state: Provider<number>; expected: () => number }[] = cells.map((state, i) => ({
      state,
      // The number is looked up on each call, so the model follows later changes to `values`.
      expected: () => values[i] as number,
    }));
    for (let i = 0; i < 6; i++) {
      // Both come from providers that already exist, so the graph can't contain a cycle. They may
      // be the same one.
      const [first, second] = [pick(all), pick(all)];
      const isOdd = (n: number) => n % 2;
      // With first = 3 the result is 7 % 5 = 2 and `second` isn't watched at all. With first = 2
      // and second = 4 it is 6 % 5 = 1. So the set of sources changes between builds.
      all.push({
        state: provider(
          (ref) => (ref.watch(first.state, isOdd) ? 7 : ref.watch(second.state) + ref.watch(first.state)) % 5,
          { disposeDelay: pick([undefined, 0]) },
        ),
        expected: () => (isOdd(first.expected()) ? 7 : second.expected() + first.expected()) % 5,
      });
    }

    const check = () =>
      expect(
        all.map(({ state }) => container.read(state)),
        `seed ${seed}`,
      ).toEqual(all.map(({ expected }) => expected()));
    const change = () => {
      const i = below(cells.length);
      // The model must change first, because setting the cell can call listeners before it
      // returns, and they run `check`.
      values[i] = below(5);
      container.read((cells[i] as (typeof cells)[0]).notifier).set(values[i]);
    };
    const leave: (() => void)[] = [];
    const listen = () =>
      leave.push(
        container.listen(pick(all).state, () => {
          check();
          // One call in ten or so also changes something during delivery, so nested changes are
          // covered while the chain still dies out.
          if (random() < 0.1) pick([change, listen, () => leave.pop()?.()])();
        }),
      );
    for (let step = 0; step < 20; step++) {
      // `slice(3)` leaves out the cells: a rebuilt cell would go back to 0 while `values` kept its
      // number.
      pick([change, change, listen, () => leave.pop()?.(), () => container.invalidate(pick(all.slice(3)).state)])();
      check();
    }
    // The container catches what listeners throw, so a failed `check` inside one shows up only
    // here.
    expect(errors).toEqual([]);
    container.dispose();
  }
});
