/*
 * Times 100,000 changes of a counter with 1,000 listeners in the app's `ProviderContainer`,
 * against the same in a zustand store. Each run builds its container or store anew, so no
 * listeners pile up over the rounds.
 */
import { createStore } from "zustand/vanilla";
import { ProviderContainer } from "../src/core/state/container.ts";
import { Notifier } from "../src/core/state/notifier.ts";
import { notifierProvider } from "../src/core/state/provider.ts";
import { compare } from "./compare.ts";

const changes = 100_000;
const watchers = 1_000;

class Counter extends Notifier<number> {
  build() {
    return 0;
  }
  set(value: number) {
    this.state = value;
  }
}

/** State changes that every watcher hears of, against the same with a well-known store library. */
export const stateChanges = () =>
  compare(`${changes} state changes, ${watchers} watchers each`, {
    ours() {
      const container = new ProviderContainer();
      const counter = notifierProvider(() => new Counter());
      let heard = 0;
      for (let i = 0; i < watchers; i++) container.listen(counter, () => heard++);
      const notifier = container.read(counter.notifier);
      // Begins at 1 because `build` gives 0, so the first `set` is a change already.
      for (let i = 1; i <= changes; i++) notifier.set(i);
      return heard;
    },
    yardstick() {
      const store = createStore(() => ({ value: 0 }));
      let heard = 0;
      for (let i = 0; i < watchers; i++) store.subscribe(() => heard++);
      // A new object differs from the last one by identity, so zustand tells its listeners each
      // time: 100 million callbacks a run.
      for (let i = 1; i <= changes; i++) store.setState({ value: i });
      return heard;
    },
  });
